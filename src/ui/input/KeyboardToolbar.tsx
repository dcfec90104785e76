/** On Android no toolbar is attached to an input; screens that ask for one get nothing. */
export function KeyboardToolbar(_props: Record<string, unknown>) {
  return null;
}
