/*
 * Shows an order's pictures and lets the user add, remove, reorder and preview them. The list
 * belongs to the parent: each change is computed here and handed over whole through
 * `onDraftChange`, then comes back in `draft`. Picking takes time, so its result is joined to the
 * list as it is by then, held in `latest`, and not to the one of the render that began it. Local
 * pictures own a file in the order's draft folder, which is deleted with them, while server
 * pictures are only marked as deleted. The strip works with the shown pictures, so its places are
 * mapped back to the full list.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { OrderAttachment } from '#/order/draft/OrderAttachment';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { OrderPopup } from '#/order/form/OrderPopup';
import { ConfirmDialog } from '#/ui/dialog/ConfirmDialog';
import { PickFailure, pickPictures } from '#/ui/image/pickPictures';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import { Text } from '#/ui/Text';
import { normalColors, normalStyles } from '#/ui/theme';
import { DraggableImageStrip } from './DraggableImageStrip';
import {
  copyPickerImageToOrderDraftDirectory,
  type OrderAttachmentScope,
  removeOrderDraftAttachmentFile,
} from './draftAttachmentFiles';
import { isActiveAttachment, orderAttachmentUrl } from './orderAttachmentUrl';

type Attachments = readonly OrderAttachment[];

interface Props {
  draft: Pick<OrderDraft, 'attachments'>;
  editable?: boolean;
  /** Of the sheet that asks for the source, in milliseconds. */
  closeDuration?: number;
  attachmentScope: OrderAttachmentScope;
  /**
   * Without it nothing can be added, removed or moved, even if `editable` is set.
   */
  onDraftChange?: (patch: { attachments: Attachments }) => void;
  /** The addresses of all pictures that are shown, and which of them was pressed. */
  onPreview?: (urls: string[], index: number) => void;
}

/**
 * Counts pictures that aren't removed. The messages below name the number 10 in their text, so
 * they must change along with it.
 */
const MOST_PICTURES = 10;

/** The pictures of an order. They reach the server when the order is saved. */
export function AttachmentSection(props: Props) {
  const { draft, editable = false, attachmentScope, onDraftChange, onPreview } = props;
  const { attachments = [] } = draft;
  const t = useTranslate();
  const config = useAppFixedConfig();
  const bottomInset = usePortalBottomInset();
  const [isSourceOpen, setSourceOpen] = useState(false);
  const [isSelecting, setSelecting] = useState(false);
  const [message, setMessage] = useState('');
  // A ref, since state changes with the next render and a second press before that would start
  // another pick.
  const isPicking = useRef(false);
  /** While pictures are picked and copied, others may come or go. */
  const latest = useRef<Attachments>(attachments);
  // Takes over what the parent decided, including changes that didn't start here.
  useLayoutEffect(() => {
    latest.current = attachments;
  }, [attachments]);

  // Attachments without an address are left out, so a place in `shown` can differ from the place
  // in `attachments`.
  const shown = attachments.flatMap(attachment => {
    const uri = orderAttachmentUrl(attachment, config.objectForNestedKeyPath);
    return uri === '' ? [] : { key: keyOf(attachment), uri, attachment };
  });
  const canAdd = editable && onDraftChange !== undefined && roomIn(attachments) > 0;
  // Has to stay below the hooks, which React needs to run in the same order at every render.
  if (!editable && shown.length === 0) return null;

  function change(next: Attachments) {
    // Set at once and not with the next render, so that a second change right after this one
    // builds on it.
    latest.current = next;
    onDraftChange?.({ attachments: next });
  }

  async function add(source: 'camera' | 'album') {
    if (!onDraftChange || isPicking.current) return;
    // Counted from `latest`, since the sheet may have been open while the list grew.
    const room = roomIn(latest.current);
    setSourceOpen(false);
    if (room === 0) {
      setMessage(t('Can only upload up to 10 images'));
      return;
    }
    isPicking.current = true;
    setSelecting(true);
    // `tellFailure` turns a rejection into a normal end, so the lines below free the section after
    // a cancel or a failed copy as well.
    await pickInto(attachmentScope, source, room).then(join, tellFailure);
    isPicking.current = false;
    setSelecting(false);
  }

  // Room is counted again, as the list may have grown meanwhile. With 8 pictures and 2 picked
  // there was room for both; if one more came in between, 9 leave room for the first copy alone.
  function join(copies: Attachments) {
    const fitting = copies.slice(0, roomIn(latest.current));
    change([...latest.current, ...fitting]);
    for (const copy of copies.slice(fitting.length)) {
      // A copy that didn't fit is in no list, so nothing else here would delete its file.
      void removeOrderDraftAttachmentFile(copy);
      setMessage(t('Can only upload up to 10 images'));
    }
  }

  // A cancel is the user's own choice and is passed over in silence. Failures without a known
  // code, such as an error while copying, get the general message and a log entry.
  function tellFailure(failure: unknown) {
    const code = failure instanceof PickFailure ? failure.code : undefined;
    if (code === 'E_PICKER_CANCELLED') return;
    if (code === 'E_NO_CAMERA_PERMISSION' || code === 'E_NO_LIBRARY_PERMISSION') {
      setMessage(t('No permissions'));
      return;
    }
    console.warn('[AttachmentSection] select image failed:', failure);
    setMessage(t('Image upload failed'));
  }

  function remove(removed: OrderAttachment) {
    if (!onDraftChange) return;
    if (removed.kind === 'local') {
      // The entry goes before the file, so the list doesn't point to a picture that is already
      // gone. It is found by identity, so the parent has to keep the same objects.
      change(latest.current.filter(attachment => attachment !== removed));
      void removeOrderDraftAttachmentFile(removed);
    } else {
      // The next save deletes it on the server.
      change(
        latest.current.map(attachment =>
          attachment === removed ? { ...removed, deleted: true } : attachment,
        ),
      );
    }
  }

  return (
    <View style={styles.section}>
      <DraggableImageStrip
        items={shown}
        editable={editable}
        canAdd={canAdd}
        selecting={isSelecting}
        contentBottomPadding={bottomInset > 0 ? bottomInset : 10}
        onAdd={() => setSourceOpen(true)}
        onDelete={({ attachment }) => remove(attachment)}
        onPress={
          onPreview &&
          ((_, index) =>
            onPreview(
              shown.map(({ uri }) => uri),
              index,
            ))
        }
        onMove={(from, to) => {
          // `from` and `to` count shown pictures, so the move is made among these and then fitted
          // into the full list.
          const order = shown.map(({ attachment }) => attachment);
          if (onDraftChange && from !== to) change(withOrder(attachments, moved(order, from, to)));
        }}
        addAccessibilityLabel="sales-order-attachment-add"
        imageAccessibilityLabel="sales-order-attachment-image"
        deleteAccessibilityLabel="sales-order-attachment-delete"
      />
      <ConfirmDialog
        visible={message !== ''}
        message={message}
        cancelText={t('Cancel')}
        confirmText={t('Confirm')}
        onCancel={() => setMessage('')}
        onConfirm={() => setMessage('')}
      />
      {editable && (
        <OrderPopup
          visible={isSourceOpen}
          onClose={() => setSourceOpen(false)}
          closeDuration={props.closeDuration}
          popupStyle={styles.sheet}
        >
          <SourceChoice onChoose={add} onCancel={() => setSourceOpen(false)} />
        </OrderPopup>
      )}
    </View>
  );
}

interface SourceChoiceProps {
  onChoose: (source: 'camera' | 'album') => void;
  onCancel: () => void;
}

/**
 * Offers the two sources and a cancel row. Choosing doesn't close the sheet here; `add` does that.
 */
function SourceChoice({ onChoose, onCancel }: SourceChoiceProps) {
  const t = useTranslate();
  const inset = usePortalBottomInset();
  return (
    <View style={[styles.sources, { paddingBottom: inset > 0 ? inset : 10 }]}>
      <View style={styles.group}>
        <SheetRow text={t('Turn on the camera')} onPress={() => onChoose('camera')} />
        <View style={styles.rule} />
        <SheetRow text={t('Open album')} onPress={() => onChoose('album')} />
      </View>
      <View style={styles.group}>
        <SheetRow text={t('Cancel')} onPress={onCancel} />
      </View>
    </View>
  );
}

function SheetRow({ text, onPress }: { text: string; onPress: () => void }) {
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && normalStyles.readOnlyColor]}
    >
      <Text style={[normalStyles.bigText, normalStyles.themePrimaryText]}>{text}</Text>
    </Pressable>
  );
}

/**
 * Picks and copies into the draft folder. The copies keep the order of picking, and one failed
 * copy makes the whole pick fail.
 */
async function pickInto(
  scope: OrderAttachmentScope,
  source: 'camera' | 'album',
  room: number,
): Promise<OrderAttachment[]> {
  const picked = await pickPictures({ source, limit: room, maxSide: 2880, quality: 0.95 });
  // The picker gets the limit already; the cut holds the rule even if it returns more. `at`
  // becomes part of the file name.
  return Promise.all(
    picked.slice(0, room).map((picture, at) => copyPickerImageToOrderDraftDirectory(picture, scope, at)),
  );
}

/**
 * Removed pictures take no room: ten entries with one of them deleted leave 1. An order with 12
 * pictures gives 0 and not -2, which as the end of a `slice` would keep copies instead of none.
 */
function roomIn(attachments: Attachments): number {
  return Math.max(0, MOST_PICTURES - attachments.filter(isActiveAttachment).length);
}

/**
 * Serves as React key, so it has to be unique in the list and stay the same when pictures move. An
 * empty `galleryId` falls back to the address.
 */
function keyOf(attachment: OrderAttachment): string {
  return attachment.kind === 'local' ? attachment.localPath : attachment.galleryId || attachment.fileUrl;
}

/**
 * `to` is the place in the finished list: c moved from 2 to 0 in a, b, c leaves a, b as the rest
 * and gives c, a, b. If `from` is outside the list, the order stays as it was.
 */
function moved<Item>(items: readonly Item[], from: number, to: number): Item[] {
  const rest = items.filter((_, at) => at !== from);
  return [...rest.slice(0, to), ...items.slice(from, from + 1), ...rest.slice(to)];
}

/** Attachments that aren't shown, such as removed ones, keep their places. */
function withOrder(attachments: Attachments, order: readonly OrderAttachment[]): OrderAttachment[] {
  // Each shown attachment's place takes the next one of the new order. For a, x, b, c with x
  // hidden and the order c, a, b, the result is c, x, a, b.
  const next = order.values();
  return attachments.map(attachment =>
    order.includes(attachment) ? (next.next().value ?? attachment) : attachment,
  );
}

const styles = StyleSheet.create({
  section: { paddingHorizontal: 12, paddingTop: 4 },
  sheet: { backgroundColor: 'transparent' },
  sources: { gap: 5, paddingHorizontal: 10 },
  group: { overflow: 'hidden', borderRadius: 12, backgroundColor: normalColors.white },
  row: { minHeight: 48, alignItems: 'center', justifyContent: 'center' },
  rule: { height: StyleSheet.hairlineWidth, backgroundColor: normalColors.hairlineSeparator },
});
