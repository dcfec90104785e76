/*
 * Builds the controls that feed codes to the simulated phone. Typing a code or picking an order
 * fills one input, and the buttons for infrared and the album read that input at the moment they
 * are pressed. The camera gets the code through the input's own event instead.
 */
import { codeOfOrder, supplierOrders } from '../company/supplierOrders';
import type { Host } from '../host/createHost';
import { cameraDevice, holdCode, setCamera } from './heldCode';

/** The panel's part for codes: what is held before the phone, and by what the phone reads it. */
export function scanControls(host: Host, button: (text: string, press: () => void) => HTMLElement): Node[] {
  const code = Object.assign(document.createElement('input'), { placeholder: 'Code before the camera' });
  // A text that starts with http or a brace is held as a QR code, anything else as code-128.
  code.oninput = () => holdCode(code.value, /^(http|{)/.test(code.value) ? 'qr-code' : 'code-128');
  const orders = document.createElement('select');
  orders.append(new Option('A supplier’s order …', ''));
  for (const order of supplierOrders) orders.append(new Option(order.title, codeOfOrder(order)));
  orders.onchange = () => {
    code.value = orders.value;
    // Setting the value by script fires no input event, so without this the chosen order would
    // never reach holdCode.
    code.dispatchEvent(new Event('input'));
  };
  return [
    code,
    orders,
    button('Infrared scanner on or off', () => {
      if (host.infrared.isThere()) host.infrared.disconnect();
      else host.infrared.connect();
    }),
    button('Camera on or off', () => setCamera(!cameraDevice())),
    button('Scan it by infrared', () => host.infrared.read(code.value)),
    button('Put it into the album', () => host.album.lay({ code: code.value })),
    button('Photo without a code', () => host.album.lay({})),
    button('Photo of 21 MiB', () => host.album.lay({ code: code.value, size: 21 * 1024 * 1024 })),
  ];
}
