/*
 * Maps one list item to the component that draws it, by switching on its type and handing over
 * just the fields that the row needs. Footers take another path: the function that makes them
 * arrives through a context and is read where a footer is drawn, not in the other branches.
 */
import { createContext, type ReactNode, use } from 'react';
import { CartonProductRows } from './CartonProductRows';
import { ColorGroupRow } from './ColorGroupRow';
import { ProductHeader } from './ProductHeader';
import { QuantityOnlyProductRow } from './QuantityOnlyProductRow';
import { QuantityOnlySharedHeader } from './QuantityOnlySharedHeader';
import { SelectedProductSectionHeader } from './SelectedProductSectionHeader';
import { SizeRow } from './SizeRow';
import type { SelectedListItem } from './selectedListItems';
import type { OrderSelectedProductGroup } from './selectedProductsModel';

export type RenderProductFooter = (group: OrderSelectedProductGroup) => ReactNode;

/** By itself, so that other rows don't follow when the owner makes a new one. */
export const ProductFooterContext = createContext<RenderProductFooter | undefined>(undefined);

/** Draws one item of the list, whichever it is. */
export function SelectedListRow({ item }: { item: SelectedListItem }) {
  switch (item.type) {
    case 'sectionHeader':
      return <SelectedProductSectionHeader summary={item.summary} />;
    case 'productHeader':
      return <ProductHeader group={item.group} collapsed={item.collapsed} />;
    case 'carton':
      return <CartonProductRows group={item.group} />;
    case 'color':
    // One component serves both types, and the type itself becomes the flag: 'colorWithSizes'
    // gives withSizeRows true, 'color' gives false.
    case 'colorWithSizes':
      return (
        <ColorGroupRow
          productNo={item.group.productNo}
          productName={item.group.productName}
          color={item.color}
          withSizeRows={item.type === 'colorWithSizes'}
          sizesExpanded={item.sizesExpanded}
          fullWidthBottomDivider={item.endsProduct}
        />
      );
    case 'size':
      return <SizeRow line={item.line} fullWidthBottomDivider={item.endsProduct} />;
    case 'quantityHeader':
      return <QuantityOnlySharedHeader section={item.section} summary={item.summary} />;
    case 'quantityProduct':
      return <QuantityOnlyProductRow group={item.group} />;
    case 'productFooter':
      return <ProductFooter group={item.group} />;
  }
}

/**
 * A component of its own, so that the context is read in the footer and SelectedListRow doesn't
 * depend on it. Without a provider the context holds undefined; the call is then skipped and
 * nothing is drawn.
 */
function ProductFooter({ group }: { group: OrderSelectedProductGroup }) {
  return use(ProductFooterContext)?.(group);
}
