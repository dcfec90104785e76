/*
 * Shows an order's further fields and its attachments on top of a sample draft. The basic sections
 * are joined by one defined here, whose fields read the draft through getValue and return or send
 * patches with just the changed properties. Two of these fields take turns, depending on whether
 * tax is enabled. Focus and blur go to a hook that scrolls the focused field into view.
 */
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { AttachmentSection } from '#/order/attachments/AttachmentSection';
import type { OrderMoreFormSection } from '#/order/draft/orderMoreForm';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import { createBasicOrderMoreForm } from '#/order/form/basicOrderMoreForm';
import { OrderMoreForm } from '#/order/form/OrderMoreForm';
import {
  OrderMoreActionValue,
  OrderMoreAmountActionRow,
  OrderMoreCornerMark,
  OrderMoreOutlineTag,
  OrderMoreTaxTag,
  OrderMoreValueText,
} from '#/order/form/orderMorePieces';
import { measurePlace } from '#/ui/anchored/useAnchorFrame';
import { useRevealFocusedInput } from '#/ui/keyboard/useRevealFocusedInput';
import { Pressable } from '#/ui/Pressable';
import { SampleButton } from './Sample';
import { useSampleDraft } from './useSampleDraft';

/**
 * Fixed texts that the custom renderers show in place of the draft's amounts: goods reads
 * 1,234,567.00 while the draft below holds 250.
 */
const texts = { taxes: 'Taxes', noTax: 'No tax', goods: '1,234,567.00', fees: '12.50' };

const rowsOfSales: OrderMoreFormSection = {
  key: 'sales',
  fields: [
    {
      key: 'salesOrderTypeName',
      label: 'Order type *',
      type: 'autocomplete',
      selectOnly: true,
      inputPlaceholder: 'Choose',
      getValue: draft => draft.salesOrderTypeName,
      // A text set this way drops the id, so that no id stays beside a name it does not belong to.
      // After choosing "Shop", a change to "Sho" gives an empty id and the name "Sho".
      setValue: (_, text) => ({ salesOrderTypeId: '', salesOrderTypeName: text }),
      getSelectionId: draft => draft.salesOrderTypeId,
      // Id and value are the same word here, so choosing "Web" writes "Web" into both draft
      // properties.
      fetchOptions: async () => ['Shop', 'Market', 'Web'].map(value => ({ id: value, value })),
      onSelectOption: (_, { id, value }) => ({ salesOrderTypeId: id, salesOrderTypeName: value }),
      renderValue: () => <OrderMoreCornerMark />,
    },
    {
      key: 'taxButton',
      label: 'Goods before tax',
      type: 'readonly',
      flexibleAmount: true,
      scrollToFieldOnPress: 'tax',
      getValue: draft => draft.productAmount,
      // The exact opposite of the condition on the 'tax' field, so one of the two is visible at a
      // time. Each names the other's key in scrollToFieldOnPress, so the keys must be changed in
      // pairs.
      visible: draft => !draft.taxEnabled,
      // Enabling tax hides this field and brings up 'tax', the field that the scroll is meant for.
      onPress: ({ onDraftChange }) => onDraftChange?.({ taxEnabled: true }),
      // The ref and the layout callback go to the small tag, which makes the tag and not the whole
      // row the anchor for scrolling.
      renderValue: ({ scrollAnchorRef, onScrollAnchorLayout }) => (
        <OrderMoreActionValue
          action={
            <OrderMoreTaxTag ref={scrollAnchorRef} onLayout={onScrollAnchorLayout}>
              {texts.taxes}
            </OrderMoreTaxTag>
          }
        >
          {texts.goods}
        </OrderMoreActionValue>
      ),
    },
    {
      key: 'fees',
      type: 'dynamicGroup',
      fullWidthValue: true,
      getValue: draft => draft.extraFeeAmount,
      renderValue: () => (
        <OrderMoreAmountActionRow
          label="Further fees"
          amount={<OrderMoreValueText>{texts.fees}</OrderMoreValueText>}
        />
      ),
    },
    {
      key: 'tax',
      type: 'dynamicGroup',
      fullWidthValue: true,
      scrollToFieldOnPress: 'taxButton',
      getValue: draft => draft.taxPaidAmount,
      visible: draft => draft.taxEnabled,
      renderValue: ({ scrollAnchorRef, onScrollAnchorLayout, requestScrollOnPress, onDraftChange }) => (
        <Pressable
          ref={scrollAnchorRef}
          onLayout={onScrollAnchorLayout}
          onPress={() => {
            // This field has no onPress of its own, as its renderer brings a Pressable, so the
            // scroll has to be requested by hand. That happens before the change that hides this
            // field and shows 'taxButton'.
            requestScrollOnPress();
            onDraftChange?.({ taxEnabled: false });
          }}
        >
          <OrderMoreOutlineTag>{texts.noTax}</OrderMoreOutlineTag>
        </Pressable>
      ),
    },
  ],
};

/** The "more" tab of an order without the page around it. */
export function OrderMoreFormPart() {
  // The sample values follow the spread and so replace the defaults of the basic draft. The remark
  // contains a line break to fill more than one line.
  const { draft, getDraft, change } = useSampleDraft(() => ({
    ...createBasicOrderDraft(),
    orderNo: 'M-26001',
    createdAt: '2026-12-23 10:00:00',
    createdByName: 'Ana',
    productAmount: 250,
    remark: 'Leave it at the back door,\nand ring twice',
  }));
  // Turned on and off by the Check button. While on, two fields carry messages and logisticsName
  // is also the field to focus; while off, both props are undefined.
  const [hasErrors, setHasErrors] = useState(false);
  const { scrollViewRef, contentRef, ...reveal } = useRevealFocusedInput({
    animated: false,
    restoreOnKeyboardHide: true,
  });
  // Built once in the initializer, so the form gets the same array at each render instead of new
  // field objects after every keystroke.
  const [sections] = useState(() => [
    ...createBasicOrderMoreForm({
      orderNoLabel: 'Order No.',
      orderDateLabel: 'Order date *',
      deliveryDateLabel: 'Delivery date',
      showLogisticsCompany: true,
      showShippingAddress: true,
    }),
    rowsOfSales,
  ]);
  // The scrollFieldToWindowY callback moves nothing and logs the distance from the field's middle
  // to the wanted height: y 500, height 40 and windowY 300 give 220.
  return (
    <ScrollView
      ref={scrollViewRef}
      onScroll={reveal.onScroll}
      onContentSizeChange={reveal.onContentSizeChange}
      scrollEventThrottle={16}
      keyboardShouldPersistTaps="handled"
    >
      <View
        ref={contentRef}
        collapsable={false}
        style={{ paddingBottom: Math.max(reveal.keyboardHeight, reveal.overlaySpacerHeight) }}
      >
        <OrderMoreForm
          draft={draft}
          getDraft={getDraft}
          sections={sections}
          editable={true}
          requiredMarkRed={true}
          validationErrors={
            hasErrors ? { logisticsName: 'Carrier：not found', saleDate: 'No date' } : undefined
          }
          focusFieldKey={hasErrors ? 'logisticsName' : undefined}
          onDraftChange={change}
          onFieldFocus={reveal.reveal}
          onFieldBlur={reveal.clearActiveTarget}
          repositionSignal={reveal.revealVersion}
          scrollFieldToWindowY={(target, windowY) =>
            measurePlace(target.current, (_x, y, _width, height) =>
              console.log('scroll by', y + height / 2 - windowY),
            )
          }
        />
        <AttachmentSection
          draft={draft}
          editable={true}
          attachmentScope={{ orderType: 'pre-order', kind: 'create' }}
          onDraftChange={change}
          onPreview={(urls, index) => console.log('preview', index, urls)}
        />
        <SampleButton label="Check" onPress={() => setHasErrors(!hasErrors)} />
      </View>
    </ScrollView>
  );
}
