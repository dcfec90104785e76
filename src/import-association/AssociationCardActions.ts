import type { UpstreamSku } from './AssociationRow';
import type { MappingChoice } from './mappingPropagation';

/**
 * What the user says in a card; each call names its row by `upstream.key`. A choice without an `id` is typed text, or
 * both are empty where the field was cleared. The "add" actions get the text for which nothing was found; without them
 * the card offers nothing new.
 */
export interface AssociationCardActions {
  onSelectProduct: (rowKey: string, choice: MappingChoice) => void;
  onSelectColor: (rowKey: string, sku: UpstreamSku, choice: MappingChoice) => void;
  onSelectSize: (rowKey: string, sku: UpstreamSku, choice: MappingChoice) => void;
  onAddProduct?: (rowKey: string, text: string) => void;
  onAddColor?: (rowKey: string, sku: UpstreamSku, text: string) => void;
  onAddSize?: (rowKey: string, sku: UpstreamSku, text: string) => void;
  /** With each edit, for rows that have prices. */
  onPriceChange?: (rowKey: string, fieldKey: string, text: string) => void;
  /** Once the field of an edited price is left. */
  onPriceBlur?: (rowKey: string, fieldKey: string, text: string) => void;
}
