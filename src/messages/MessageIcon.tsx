/*
 * Draws the white glyph for a message's type. The host's type name is first traced to a row of
 * messageTypes, whose id then picks one of the sets of outlines; what finds no match gets the
 * notification glyph.
 */
import { Path, Svg } from 'react-native-svg';
import { normalColors } from '#/ui/theme';
import { messageTypes } from './messageTypes';

/** Filled outlines in a square of 1024 units. */
export const messageIcons = {
  order: [
    'M384 96h256v96H384zM208 144h128v96h352v-96h128c18 0 32 14 32 32v720c0 18-14 32-32 32H208c-18 0-32-14-32-32V176c0-18 14-32 32-32z',
    'M320 400h384v64H320zM320 560h384v64H320zM320 720h240v64H320z',
  ],
  user: [
    'M512 96a200 200 0 1 1 0 400 200 200 0 0 1 0-400z',
    'M128 928c0-212 172-352 384-352s384 140 384 352z',
  ],
  business: [
    'M144 640h144v256H144zM368 512h144v384H368zM592 576h144v320H592zM816 416h96v480h-96z',
    'M128 448l256-208 160 112 208-176-64-64h208v208l-68-68-280 232-164-112-208 172z',
  ],
  notification: [
    'M512 96c35 0 64 29 64 64v20c130 30 224 146 224 284v208l96 112v48H128v-48l96-112V464c0-138 94-254 224-284v-20c0-35 29-64 64-64z',
    'M400 872h224a112 112 0 0 1-224 0z',
  ],
  edit: ['M704 112l208 208-480 480-256 48 48-256z', 'M144 880h736v64H144z'],
  delete: [
    'M384 96h256v64h224v96H160v-96h224z',
    'M224 304h576l-48 592c-2 18-16 32-34 32H306c-18 0-32-14-34-32z',
  ],
  delivery: ['M512 80l400 176-400 176-400-176z', 'M96 336l380 168v440L96 776zM928 336L548 504v440l380-168z'],
} as const;

/**
 * Keyed by the id of a messageTypes row, not by the host's type name. An id left out here falls
 * back to the notification glyph.
 */
const iconOfType: Record<string, keyof typeof messageIcons> = {
  preorder: 'order',
  sales: 'order',
  stockin: 'order',
  client: 'user',
  supplierApply: 'user',
  daily: 'business',
  edit: 'edit',
  delete: 'delete',
  factoryArrival: 'delivery',
  factoryDelivery: 'delivery',
};

/** The glyph of a message's type, whichever platform's name the host uses. */
export function MessageIcon({ type }: { type: string }) {
  // The outlines serve as keys, so no glyph may hold the same path twice.
  return (
    <Svg width={17} height={17} viewBox="0 0 1024 1024">
      {messageIcons[messageIconName(type)].map(outline => (
        <Path key={outline} d={outline} fill={normalColors.white} />
      ))}
    </Svg>
  );
}

/**
 * Looks in both platforms' lists, and the first row that holds the name wins. For an unknown name
 * the row is undefined, the lookup runs with an empty key, and 'notification' results.
 */
export function messageIconName(type: string): keyof typeof messageIcons {
  const row = messageTypes.find(({ ios, android }) => ios.includes(type) || android.includes(type));
  return iconOfType[row?.id ?? ''] ?? 'notification';
}
