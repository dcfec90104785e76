import { hostRoutes } from '#standin/browser/hostRoutes';
import type { Phone } from '#standin/phone/Phone';
import { screen } from '#standin/phone/screen';
import { expect, test } from './app';

/** A new app takes a second, a busy machine many for all places. */
const AT_ONCE = 10;

interface Place {
  route: string;
  params?: object;
  /** What is tapped there, one after another. */
  way?: string[];
}

/** Those of the stand-in alone, what is never seen by itself, and what needs the order of a supplier. */
const notHere = ['UiKit', 'DevScreen', 'RNPreloadScreen', 'ProductAssociation'];

const places: Place[] = [
  ...hostRoutes.filter(({ route }) => !notHere.includes(route)),
  {
    route: 'SelectSupplier',
    params: { scanTk: 'https://orders.example/s?tk=SO9003' },
    way: ['Hughes Tex 15'],
  },
  ...['SalesOrder', 'PreOrder', 'ReturnOrder', 'StockInOrder'].map(route => ({ route, way: ['More'] })),
  { route: 'SalesOrder', params: { mode: 'edit', id: '1' }, way: ['More'] },
  { route: 'ReturnOrder', params: { mode: 'edit', id: '1' }, way: ['More'] },
  { route: 'StockInOrder', params: { mode: 'edit', id: '42' }, way: ['More'] },
  { route: 'SalesOrder', params: { mode: 'edit', id: '1' }, way: ['Received'] },
];

for (let from = 0; from < places.length; from += AT_ONCE) {
  const some = places.slice(from, from + AT_ONCE);
  test(`each text can be seen, from ${some.at(0)?.route} to ${some.at(-1)?.route}`, ({ phone }) =>
    visitAll(phone, some));
}

test('the room for the navigation bar is kept once', async ({ phone }) => {
  phone.open('BatchOperation', { params: { productPayloadKey: '60' } });
  await phone.settled();
  const lowest = phone.views().find(({ text }) => text === 'Delete');
  expect(lowest?.y).toBeGreaterThan(screen.height - 2 * screen.navigationBar);
});

/** In one running app, as the host does it. */
async function visitAll(phone: Phone, places: readonly Place[]): Promise<void> {
  const found: string[] = [];
  for (const { route, params, way = [] } of places) {
    const name = [route, JSON.stringify(params), ...way].filter(Boolean).join(' ');
    phone.open(route, { params });
    // The scanner never rests.
    await phone.settled(route === 'CodeScanner' ? { timeout: 1000, orElseGoOn: true } : {});
    for (const step of way) await phone.tap(step);
    const faults = [...unseenTexts(phone), ...phone.errors.splice(0).map(error => error.slice(0, 300))];
    found.push(...faults.map(fault => `${name}: ${fault}`));
  }
  expect(found).toEqual([]);
}

/** Texts that lie on the screen, but take no room there. */
function unseenTexts(phone: Phone): string[] {
  return phone
    .views()
    .filter(({ x, y, width, height }) => {
      const isOnScreen = x < screen.width && x + width >= 0 && y < screen.height && y + height >= 0;
      return isOnScreen && (width < 1 || height < 1);
    })
    .map(({ text, placeholder = '' }) => text || placeholder)
    .filter(text => /[^\s\u200b]/.test(text))
    .map(text => `"${text}" can't be seen`);
}
