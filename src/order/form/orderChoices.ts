import { withLoadingToast } from '#/store/withLoadingToast';

/** What the user has chosen and whose consequences aren't in the order yet, such as a customer's details. */
const underWay = new Set<Promise<void>>();

/** The host may leave a question of a page unanswered that has closed since: no other order's save waits for that. */
const PATIENCE = 5000;

export function followOrderChoice(choice: Promise<unknown>): void {
  const followed = new Promise<void>(resolve => {
    const patience = setTimeout(resolve, PATIENCE);
    choice
      .catch(error => console.warn('[followOrderChoice]', error))
      .finally(() => {
        clearTimeout(patience);
        resolve();
      });
  }).then(() => {
    underWay.delete(followed);
  });
  underWay.add(followed);
}

/** An order that is saved before would lack what they bring, and one that is touched meanwhile might lose that. */
export async function orderChoicesMade(): Promise<void> {
  // One may lead to the next: a typed name is looked up, and then its customer's details.
  while (underWay.size > 0) await withLoadingToast(Promise.all(underWay));
}
