/*
 * Drives the rendered import panel and its link editor with random input, then checks that the
 * confirmed import holds what the fields showed. The `seen` map is the expectation: it is filled
 * under the fields' labels, or under plain product, colour and size names, as fields are left or
 * confirmed. Tags keep arriving through `rerender`, also while the editor is open or closing.
 * Timers are faked, so each step has to advance the clock with `wait` before the next one reads
 * the screen.
 */
import { measureParentSize } from '@shopify/flash-list/dist/recyclerview/utils/measureLayout';
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { View } from 'react-native';
import { fetchSupplierCandidates } from '#/instock-lookups/supplierCandidates';
import { useAppStore } from '#/store/useAppStore';
import { createRandom } from '#standin/company/random';
import { withSampleCompany } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import type { AssociationProduct } from './associationRecords';
import { StorageImportAssociation } from './StorageImportAssociation';

withSampleCompany();
const queries = new QueryClient();
/** Lists float only beside a field that has a place. */
const places = View.prototype as never as {
  measure: (tell: (...frame: number[]) => void) => void;
};
beforeAll(async () => {
  // Opens the database, which takes real time; from then on it answers at once.
  await fetchSupplierCandidates();
});
beforeEach(() => {
  // The hook that runs once before all tests has finished by now, so its real waiting isn't caught
  // by the fake clock.
  jest.useFakeTimers();
  // High enough for all rows.
  jest.mocked(measureParentSize).mockReturnValue({ width: 360, height: 9000 });
  useAppStore.setState({ fixConfiguration: { login_user: { role_price: '3' } } });
  // Reports x, y, width and height, then the place on the page: a field 300 wide and 36 high, at
  // 10 from the left and 100 from the top.
  jest.spyOn(places, 'measure').mockImplementation(tell => tell(0, 0, 300, 36, 10, 100));
  jest.spyOn(console, 'error').mockImplementation();
});
afterEach(() => {
  queries.clear();
  jest.useRealTimers();
  jest.restoreAllMocks();
});

/**
 * The asynchronous form also lets promises settle between timers, and `act` has React take over
 * the updates they cause.
 */
const wait = (time: number) => act(() => jest.advanceTimersByTimeAsync(time));
/**
 * Fields that are hidden from accessibility, such as those behind an open editor, are to be found
 * as well.
 */
const hidden = { includeHiddenElements: true };
const field = (label: string) => screen.getByLabelText(label, hidden);
const button = (name: string) => screen.getByRole('button', { name, ...hidden });
/**
 * Some fields tell their text as an accessibility value, others as a plain input value; the former
 * goes first.
 */
const shownIn = (label: string): string => {
  const { accessibilityValue, value } = field(label).props;
  return accessibilityValue?.text ?? value ?? '';
};

/** The price of the second can't be had. */
const items = [
  { no: 'N26001', id: '1', price: '11' },
  { no: 'C26003', id: '3', price: '' },
];
async function requestPrice({ productId }: { productId: string }): Promise<number> {
  // The price takes 50 ms of the fake clock, so it comes after the editor was confirmed and not at
  // once.
  await new Promise(resolve => setTimeout(resolve, 50));
  const price = items.find(({ id }) => id === productId)?.price;
  if (!price) throw new Error('Network Error');
  return Number(price);
}

/** Tags by "product colour size". */
function productsOf(tags: readonly string[]): AssociationProduct[] {
  // The distinct beginnings of the given length. For the tags ArS, ArM and BbS, products are A and
  // B, the colours of A are just Ar, and the sizes of Ar are ArS and ArM. As each name contains
  // that of its parent, labels such as "Size ArS" are unique on the screen.
  const startsOf = (start: string, length: number) => [
    ...new Set(tags.filter(tag => tag.startsWith(start)).map(tag => tag.slice(0, length))),
  ];
  const countOf = (start: string) => tags.filter(tag => tag.startsWith(start)).length;
  return startsOf('', 1).map(productNo => ({
    productNo,
    quantity: countOf(productNo),
    colors: startsOf(productNo, 2).map(colorName => ({
      colorName,
      quantity: countOf(colorName),
      sizes: startsOf(colorName, 3).map(sizeName => ({
        sizeName,
        quantity: countOf(sizeName),
        epcList: tags.flatMap((tag, at) => (tag === sizeName ? [`E${at}`] : [])),
      })),
    })),
  }));
}

test.each([1, 2, 5, 9, 12])('what the panel showed is imported, and every tag once (run %i)', async seed => {
  const random = createRandom(seed);
  const tags: string[] = [];
  const onConfirmImport = jest.fn();
  /** What each field showed when it was last left or confirmed. */
  const seen = new Map<string, string>();
  const saw = (label: string) => seen.get(label) ?? '';

  // Builds the element anew on each call, so that `rerender` hands the panel the tags as they are
  // by then.
  const panel = () => (
    <QueryClientProvider client={queries}>
      <TestScreen>
        <StorageImportAssociation
          visible={true}
          onClose={jest.fn()}
          unlinkedCount={tags.length}
          unlinkedProducts={productsOf(tags)}
          includeAssociatedProductsInEditor={true}
          onRequestPurchaseUnitPrice={requestPrice}
          onConfirmImport={onConfirmImport}
        />
      </TestScreen>
    </QueryClientProvider>
  );
  const newTag = () => random.pick(['A', 'B']) + random.pick(['r', 'b']) + random.pick(['S', 'M']);
  const { rerender } = render(panel());
  async function comeIn() {
    tags.push(newTag(), newTag());
    rerender(panel());
    await wait(50);
  }

  // With `isLast` the field keeps the focus: a list of suggestions stays open to choose from, or
  // the text is still in the field when something else is pressed.
  async function type(label: string, text: string, isLast = false) {
    fireEvent.press(field(label));
    await wait(20);
    fireEvent(field(label), 'focus');
    fireEvent.changeText(field(label), text);
    if (!isLast) fireEvent(field(label), 'blur');
    await wait(20);
  }
  async function choose(label: string, text: string) {
    await type(label, text, true);
    // Gives the suggestions time to be looked up and drawn before one of them is pressed.
    await wait(600);
    fireEvent.press(screen.getByRole('menuitem', { name: text, ...hidden }));
    await wait(20);
  }

  async function editFields() {
    const productNo = random.pick(productsOf(tags)).productNo;
    const price = random.pick(['12,5', '3', '']);
    await type(`Purchase price ${productNo}`, price);
    seen.set(`Purchase price ${productNo}`, price.replace(',', '.'));
    const name = random.pick(['Ricci Knit 10', 'Taylor Knit 7']);
    if (random.chance(0.5)) {
      await choose(`Suppliers ${productNo}`, name);
      seen.set(`supplier of ${productNo}`, name);
    } else {
      await type(`Suppliers ${productNo}`, name);
      // Typing the name that the field already shows keeps a chosen supplier, any other name drops
      // its id. This has to be asked before the new name is written to `seen` below.
      if (saw(`Suppliers ${productNo}`) !== name) seen.delete(`supplier of ${productNo}`);
    }
    seen.set(`Suppliers ${productNo}`, name);
  }

  async function link() {
    fireEvent.press(button('Change links'));
    await wait(500);
    screen.getByText('Link products', hidden);
    const product = random.pick(productsOf(tags));
    const no = random.pick([...items.map(item => item.no), 'nobody']);
    await (no === 'nobody' ? type : choose)(`Product no. ${product.productNo}`, no);
    // The product was picked before these goods came in, so the colour and size below belong to
    // what the editor showed when it was opened.
    if (random.chance(0.5)) await comeIn();
    const color = random.pick(product.colors);
    await type(`Colour ${color.colorName}`, `colour ${random.integer(1, 9)}`);
    const last = `Size ${random.pick(color.sizes).sizeName}`;
    // The last size isn't left before "Confirm" is pressed; its blur follows the press, as on a
    // phone. What was typed there must be imported nevertheless.
    await type(last, `size ${random.integer(1, 9)}`, true);

    fireEvent.press(button('Confirm'));
    fireEvent(field(last), 'blur');
    await wait(50);
    for (const { productNo, colors } of productsOf(tags)) {
      const linked = shownIn(`Product no. ${productNo}`);
      const itemOf = (no: string) => items.find(known => known.no === no);
      // Compares the known items, not the texts: going from an empty field to "nobody" finds no
      // item either way and keeps the price. Going from N26001 to "nobody" empties it, and
      // choosing N26001 anew expects '11'.
      if (itemOf(linked) !== itemOf(saw(productNo))) {
        seen.set(`Purchase price ${productNo}`, itemOf(linked)?.price ?? '');
      }
      // Every product is read from the screen, not just the edited one, because a colour or size
      // said once may show in other fields, too.
      seen.set(productNo, linked);
      for (const { colorName, sizes } of colors) {
        seen.set(colorName, shownIn(`Colour ${colorName}`));
        for (const { sizeName } of sizes) seen.set(sizeName, shownIn(`Size ${sizeName}`));
      }
    }
    // Goods may also come in after the confirmation, while the editor is still on its way out.
    if (random.chance(0.5)) await comeIn();
    await wait(500);
    expect(screen.queryByText('Link products', hidden) === null).toBe(true);
  }

  await comeIn();
  await wait(500);
  for (let left = 6; left > 0; left -= 1) await random.pick([comeIn, editFields, link, link])();

  // Before importing, the panel itself must show the expected prices and suppliers; otherwise a
  // wrong import couldn't be told from a wrong display.
  for (const { productNo } of productsOf(tags)) {
    for (const what of ['Purchase price', 'Suppliers']) {
      expect([what, shownIn(`${what} ${productNo}`)]).toEqual([what, saw(`${what} ${productNo}`)]);
    }
  }
  fireEvent.press(button('Confirm import'));
  await wait(500);
  const imported: AssociationProduct[] = onConfirmImport.mock.calls[0][0];
  for (const product of imported) {
    const { productNo, linkedProductNo = '', purchaseUnitPrice = '', supplierId, supplierName } = product;
    // The id of a supplier isn't known here, so it is only checked whether there is one: there
    // must be after a choice, and mustn't be after free typing.
    expect([linkedProductNo, String(purchaseUnitPrice), supplierName, supplierId !== '']).toEqual([
      saw(productNo),
      saw(`Purchase price ${productNo}`),
      saw(`Suppliers ${productNo}`),
      seen.has(`supplier of ${productNo}`),
    ]);
    for (const { colorName, linkedColorName = '', sizes } of product.colors) {
      expect(linkedColorName).toBe(saw(colorName));
      for (const size of sizes) expect(size.linkedSizeName ?? '').toBe(saw(size.sizeName));
    }
  }
  const epcs = imported.flatMap(({ colors }) =>
    colors.flatMap(({ sizes }) => sizes.flatMap(size => size.epcList)),
  );
  // An EPC is the tag's position in the list, so the positions from 0 up must each turn up exactly
  // once.
  expect(epcs.sort()).toEqual(tags.map((_, at) => `E${at}`).sort());
});
