/*
 * Builds a side panel whose buttons and fields act directly on the given host, and adds it to the
 * page. Most fields are read when a button is pressed, so a new value counts from the next press;
 * the reader's power is passed on as soon as its field changes. The count of cartons and the
 * chosen view of orders live in the closure and last as long as the page.
 */
import type { Host } from '../host/createHost';
import { pressBackButton } from './backButton';
import { scanControls } from './scanControls';
import { setSoftKeyboard, softKeyboardHeight } from './softKeyboard';

/** What a developer plays by hand: the phone's keys and the host's notices. F2 shows and hides it. */
export function installPanel(host: Host, isOpen: boolean): void {
  const panel = document.createElement('aside');
  panel.className = 'panel';
  panel.hidden = !isOpen;

  const button = (text: string, press: () => void) => {
    const element = document.createElement('button');
    element.textContent = text;
    element.onclick = press;
    return element;
  };
  const field = (placeholder: string) => Object.assign(document.createElement('input'), { placeholder });
  const name = field('Notice, such as NativeNotClientList');
  // The placeholder is a hint and is never sent: with the field left empty the notice carries {}.
  // Text that isn't JSON throws before anything is sent.
  const payload = field('{"refresh": 1}');
  const speed = Object.assign(field('Reads a second'), { value: '400' });
  const repeats = Object.assign(field('Repeats in a hundred reads'), { value: '90' });
  const power = field('Power of the reader, 0 to 30');
  power.onchange = () => host.rfid.setSettings({ power: power.value });
  let cartons = 0;
  /** Each has pieces of its own. */
  const layCarton = async () => {
    // The third value moves on by the second for each carton, so they begin at 1, 6, 11 and don't
    // overlap. The count rises only once the carton is made, so a failed call uses up no numbers.
    const epcs = await host.rfid.carton(20, 5, 1 + 5 * cartons);
    cartons += 1;
    await host.rfid.layTags(epcs, { readsPerSecond: Number(speed.value), repeats: Number(repeats.value) });
  };
  let viewsOrdersAsBefore = false;
  const switchOrderView = () => {
    viewsOrdersAsBefore = !viewsOrdersAsBefore;
    // Just the view action can get legacy-rn, and just while the switch is on; other actions get
    // rn either way.
    host.answer('AppRouter', 'resolveSalesOrderPage', ({ action }) =>
      viewsOrdersAsBefore && action === 'view' ? 'legacy-rn' : 'rn',
    );
  };
  const calls = document.createElement('pre');
  const showCalls = () => {
    // A picture of the moment, which doesn't follow later calls: the last 12, oldest first, each
    // line cut to 120 characters.
    const lines = host.calls
      .slice(-12)
      .map(call => `${call.module}.${call.method} ${JSON.stringify(call.args)}`);
    calls.textContent = lines.map(line => line.slice(0, 120)).join('\n');
  };

  panel.append(
    button('Back', pressBackButton),
    button('Keyboard', () => setSoftKeyboard(softKeyboardHeight() > 0 ? 0 : 260)),
    button('English', () => host.switchLanguage('en')),
    button('中文', () => host.switchLanguage('zh')),
    button('Hide', () => {
      panel.hidden = true;
    }),
    name,
    payload,
    button('Send', () => host.emit(name.value, JSON.parse(payload.value || '{}'))),
    ...scanControls(host, button),
    button('RFID trigger', host.rfid.pressTrigger),
    button('Lay a carton', layCarton),
    speed,
    repeats,
    power,
    button('Reader xinda', () => host.rfid.connect('xinda')),
    button('Reader yuanwanggu', () => host.rfid.connect('yuanwanggu')),
    button('No reader', () => {
      // Both are disconnected, as the panel doesn't keep track of which one is there.
      host.rfid.disconnect('xinda');
      host.rfid.disconnect('yuanwanggu');
    }),
    button('Reader error', () =>
      host.rfid.reportError({ code: 'sdk_error', message: 'The reader is too hot.' }),
    ),
    button('Older view of sales orders on or off', switchOrderView),
    button('What was the host asked?', showCalls),
    calls,
  );
  // Listens on the document, since a hidden panel can't receive keys itself.
  document.addEventListener('keydown', event => {
    if (event.key === 'F2') panel.hidden = !panel.hidden;
  });
  document.body.append(panel);
}
