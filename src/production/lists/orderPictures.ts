import type { ListPicture, ProductionListItem } from './productionListItem';

export interface OrderPictures {
  product: string | undefined;
  /** Of the order's card, on which samples are kept. */
  card: string | undefined;
}

export function picturesOf(
  { pics, pics_path, card_pic }: Pick<ProductionListItem, 'pics' | 'pics_path' | 'card_pic'>,
  serverRoot: string,
): OrderPictures {
  return {
    product: address(pics, pics_path, serverRoot),
    card: address(card_pic, card_pic?.pics_path ?? '', serverRoot),
  };
}

/** A path like "./uploads/" is meant from the server's root. */
function address(picture: ListPicture | undefined, path: string, serverRoot: string): string | undefined {
  return picture && serverRoot + path.replace(/^\./, '') + picture.file_url;
}
