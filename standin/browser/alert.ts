/**
 * Builds a new modal dialog for each call and takes it out of the page once it is answered. A
 * button removes the box before its onPress runs, so that the handler may open the next question
 * at once. The cancel event and a click on the backdrop share one way out, which does nothing
 * unless the question is cancelable.
 */
interface AlertButton {
  text?: string;
  onPress?: () => void;
}

interface AlertOptions {
  cancelable?: boolean;
  onDismiss?: () => void;
}

/** The phone's own question box, which the browser's React Native lacks. */
export const Alert = {
  alert(
    title: string,
    message?: string,
    buttons: AlertButton[] = [{ text: 'OK' }],
    { cancelable = false, onDismiss }: AlertOptions = {},
  ): void {
    const box = document.createElement('dialog');
    box.className = 'alert';
    const heading = document.createElement('h1');
    heading.textContent = title;
    const text = document.createElement('p');
    text.textContent = message ?? '';
    const row = document.createElement('footer');
    for (const { text: label = 'OK', onPress } of buttons) {
      const button = document.createElement('button');
      button.textContent = label;
      button.onclick = () => {
        box.remove();
        onPress?.();
      };
      row.append(button);
    }
    const dismiss = () => {
      if (!cancelable) return;
      box.remove();
      onDismiss?.();
    };
    // Left alone, the browser would close the dialog by itself, even one that isn't cancelable,
    // and leave its element in the page.
    box.oncancel = event => {
      event.preventDefault();
      dismiss();
    };
    box.onclick = event => {
      // A click on the backdrop has the dialog itself as its target, one on the texts or buttons a
      // child.
      if (event.target === box) dismiss();
    };
    box.append(heading, text, row);
    document.body.append(box);
    box.showModal();
  },
};
