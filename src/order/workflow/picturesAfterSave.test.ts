/*
 * Checks how pictures that changed during a save are merged with what the save gave back.
 */
import type { OrderAttachment } from '#/order/draft/OrderAttachment';
import { picturesAfterSave } from './picturesAfterSave';

const local = (name: string) => ({ kind: 'local', localPath: name, captionName: name }) as OrderAttachment;
const server = (name: string, deleted?: true) =>
  ({ kind: 'server', galleryId: name, captionName: name, deleted }) as OrderAttachment;

/**
 * Shared by all cases on purpose: picturesAfterSave recognises pictures by identity, so an equal
 * copy would count as another picture.
 */
const [a, b, old, removed] = [local('a'), local('b'), server('old'), server('old', true)];

// After the name come the pictures sent, those saved, the newest ones and the expected result.
test.each([
  ['was added is still to be sent', [a], [server('a')], [a, b], [server('a'), b]],
  ['was removed has to go from the server', [a, b], [server('a'), b], [b], [b, server('a', true)]],
  ['the save itself has removed is gone', [removed, a], [server('a')], [removed, a, b], [server('a'), b]],
  ['was there before can be removed', [old, a], [old, server('a')], [removed, a], [removed, server('a')]],
  ['the save has not touched stays', [removed, a], [removed, a], [removed], [removed]],
])('a picture that %s while the order was on its way', (_, sent, saved, newest, expected) => {
  expect(picturesAfterSave(newest, sent, saved)).toEqual(expected);
});
