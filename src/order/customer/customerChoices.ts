/** Of chosen customers whose details aren't in the order yet. */
const underWay = new Set<Promise<void>>();

export function followCustomerChoice(choice: Promise<unknown>): void {
  const followed = choice
    .catch(error => console.warn('[followCustomerChoice]', error))
    .then(() => {
      underWay.delete(followed);
    });
  underWay.add(followed);
}

/** An order that is saved before would lack its customer. */
export async function customerChoicesMade(): Promise<void> {
  // One may lead to the next: a typed name is looked up, and then its customer's details.
  while (underWay.size > 0) await Promise.all(underWay);
}
