/*
 * Tests the picture section of an order through a small parent that keeps the list in state, as an
 * order form would. The native picker is answered by a test host and files live in a simulated
 * phone storage, so picking, copying and deleting run through the real code. The current list and
 * its setter are put into module variables at each render, which lets a test read the outcome or
 * change the list from outside while a pick is going on. The last table checks the arithmetic of
 * dragging by itself.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { useState } from 'react';
// biome-ignore lint/correctness/useReactNativePlatformComponents: the app runs on Android alone.
import { PermissionsAndroid } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import type { OrderAttachment } from '#/order/draft/OrderAttachment';
import { fileExists } from '#/utils/deviceFiles';
import { phoneFiles } from '#standin/host/phoneFiles';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { installTestHost } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import { AttachmentSection } from './AttachmentSection';
import { DraggableImageStrip } from './DraggableImageStrip';
import { dragTarget } from './imageDrag';

type Tell = (response: object) => void;

const host = installTestHost();
/**
 * Without the second argument `deleted` is undefined, which `toEqual` treats like a missing
 * property.
 */
const saved = (name: string, deleted?: boolean) =>
  ({ kind: 'server', galleryId: name, fileUrl: `http://server/${name}.png`, deleted }) as OrderAttachment;

let attachments: readonly OrderAttachment[];
let replace: (next: readonly OrderAttachment[]) => void;

function Order({ first, editable }: { first: readonly OrderAttachment[]; editable: boolean }) {
  // Nothing but `first` comes from the test; later lists arrive through `onDraftChange` or
  // `replace`.
  const [current, setCurrent] = useState(first);
  attachments = current;
  replace = setCurrent;
  return (
    <AttachmentSection
      draft={{ attachments: current }}
      editable={editable}
      closeDuration={0}
      attachmentScope={{ orderType: 'sales-order', kind: 'create' }}
      onDraftChange={patch => setCurrent(patch.attachments)}
    />
  );
}

const open = (first: readonly OrderAttachment[], editable = true) =>
  render(
    <GestureHandlerRootView>
      <Order first={first} editable={editable} />
    </GestureHandlerRootView>,
    { wrapper: TestScreen },
  );
const pictures = () => screen.queryAllByLabelText('sales-order-attachment-image');
const addButton = () => screen.queryByLabelText('sales-order-attachment-add');

/**
 * Opens the sheet and presses the row of a source. The row is also found while the sheet counts as
 * hidden from accessibility.
 */
async function choose(source: 'Turn on the camera' | 'Open album') {
  fireEvent.press(addButton() as never);
  const row = await screen.findByText(t(source), { includeHiddenElements: true });
  // Without braces it would wait for the picker.
  await act(async () => {
    fireEvent.press(row);
  });
}

beforeEach(() => {
  setTestConfig({});
  jest.spyOn(PermissionsAndroid, 'request').mockResolvedValue('granted');
});

test('a picked picture joins those that came meanwhile, and can be removed with its file', async () => {
  // The picker's callback is kept instead of called, so the test decides when the picture arrives.
  let answerPicker = () => {};
  // The file must exist before the pick, because the section copies it into the order's own
  // folder.
  phoneFiles.set('/cache/taken.png', new Blob(['picture']));
  host.answer('ImagePicker', 'launchCamera', (_options, answer) => {
    answerPicker = () =>
      (answer as Tell)({ assets: [{ uri: 'file:///cache/taken.png', type: 'image/png' }] });
  });
  open([saved('a')]);
  await choose('Turn on the camera');
  expect(addButton()).toBeDisabled();
  // Changes the list in the middle of the pick. A section that joined to the list it saw at the
  // start would lose `late`.
  act(() => replace([saved('a'), saved('late')]));
  await act(async () => answerPicker());
  await waitFor(() => expect(attachments).toHaveLength(3));

  const [, , local] = attachments;
  const path = local?.kind === 'local' ? local.localPath : '';
  expect(await fileExists(path)).toBe(true);
  // The delete buttons are those of a, late and the new picture. The new one is local and vanishes
  // with its file, while a stays in the list, marked as deleted.
  fireEvent.press(screen.getAllByLabelText('sales-order-attachment-delete')[2] as never);
  fireEvent.press(screen.getAllByLabelText('sales-order-attachment-delete')[0] as never);
  await waitFor(async () => expect(await fileExists(path)).toBe(false));
  expect(attachments).toEqual([saved('a', true), saved('late')]);
  expect(pictures()).toHaveLength(1);
});

test('an order holds ten pictures', async () => {
  const nine = Array.from({ length: 9 }, (_, at) => saved(`p${at}`));
  // Ten entries, but nine that count, so there is room for one more. The list then has eleven
  // entries and ten pictures, and the add button goes.
  open([saved('removed', true), ...nine]);
  await choose('Open album');
  await waitFor(() => expect(attachments).toHaveLength(11));
  expect(addButton()).toBeNull();
  // The first button belongs to p0, since the removed picture isn't shown. Marking p0 as deleted
  // makes room again.
  fireEvent.press(screen.getAllByLabelText('sales-order-attachment-delete')[0] as never);
  expect(addButton()).not.toBeNull();
});

test.each([
  [{ didCancel: true }, undefined],
  [{ errorCode: 'permission' }, 'No permissions'],
  [{ errorCode: 'others' }, 'Image upload failed'],
])('the picker’s answer %j is told as %s', async (response, message) => {
  jest.spyOn(console, 'warn').mockImplementation();
  host.answer('ImagePicker', 'launchImageLibrary', (_options, answer) => (answer as Tell)(response));
  open([]);
  await choose('Open album');
  // Selecting has to end after a cancel or a failure too, else no further picture could be added.
  await waitFor(() => expect(addButton()).toBeEnabled());
  // The dialog's button stands for the dialog: a cancelled pick must not open one.
  expect(screen.queryByText(t('Confirm')) !== null).toBe(message !== undefined);
  if (message) expect(screen.getByText(t(message))).toBeTruthy();
  expect(attachments).toEqual([]);
});

test('removed pictures keep their places when others are moved', () => {
  const [a, x, b, c] = [saved('a'), saved('x', true), saved('b'), saved('c')];
  open([a, x, b, c]);
  // Calls the strip's callback directly, with places among the three shown pictures. Moving c to
  // the front gives c, a, b, and x keeps the second place of the full list.
  act(() => screen.UNSAFE_getByType(DraggableImageStrip).props.onMove(2, 0));
  expect(attachments).toEqual([c, x, a, b]);
});

test('to look at, there are only pictures, or nothing', () => {
  open([saved('a'), saved('b')], false);
  expect(pictures()).toHaveLength(2);
  expect(addButton()).toBeNull();
  expect(screen.queryByLabelText('sales-order-attachment-delete')).toBeNull();
  // A new render, to which `screen` refers from here on. With its one picture removed, the section
  // shows nothing.
  open([saved('x', true)], false);
  expect(pictures()).toHaveLength(0);
});

// With three pictures, 30 is too short to leave the place and 100 reaches the next one. Far drags
// stop at the ends, 2 and 0.
test.each([
  [0, 100, 1],
  [0, 30, 0],
  [0, 999, 2],
  [2, -999, 0],
])('a picture from place %i dragged by %i lands at %i', (from, offset, target) => {
  expect(dragTarget(from, offset, 3)).toBe(target);
});
