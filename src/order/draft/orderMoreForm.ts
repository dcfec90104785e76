import type { ComponentRef, ReactNode, RefObject } from 'react';
import type { LayoutChangeEvent, View } from 'react-native';
import type { SqlRunner } from '#/order/lines/currencies';
import type { RevealFocusedInputOptions } from '#/ui/keyboard/revealFocusedInput';
import type { AppNavigation } from '#/ui/ScreenProps';
import type { ChangeDraft, OrderDraft, OrderDraftPatch, PatchOrNothing } from './OrderDraft';

/** The rows of the "more" tab: an order's fields beside its lines. */
export interface OrderMoreFormSection {
  key: string;
  fields: readonly OrderMoreFormFieldConfig[];
}

export interface OrderMoreFormFieldConfig {
  /** Unique in the form; validation issues name it. */
  key: string;
  /** Translated already; a trailing " *" marks a required field. */
  label?: string;
  /** Wins over `label`. */
  labelKey?: string;
  labelVisible?(draft: OrderDraft): boolean;
  type: OrderMoreFieldType;
  /** Compared by identity: an unchanged draft has to give the same value. */
  getValue(draft: OrderDraft): unknown;
  /** Without it the form offers no editor of its own. */
  setValue?(draft: OrderDraft, value: string): OrderDraftPatch;
  visible?(draft: OrderDraft): boolean;
  editable?(draft: OrderDraft): boolean;
  onPress?(context: OrderMoreFieldPressContext): void | Promise<void>;
  renderValue?(context: OrderMoreFieldRenderContext): ReactNode;

  tall?: boolean;
  /** No label, and nothing kept free around the value: for groups that draw rows of their own. */
  fullWidthValue?: boolean;
  /** Label and value may stand on two lines. */
  flexibleAmount?: boolean;

  /** The label when absent; an empty text for none. */
  inputPlaceholder?: string | ((draft: OrderDraft) => string);
  /** The label when absent. */
  inputTitle?: string | ((draft: OrderDraft) => string);
  inputMaxLength?: number;
  /** True when absent. */
  selectTextOnFocus?: boolean;
  /** Undefined leaves the text as typed. */
  normalizeInput?(text: string, draft: OrderDraft): string | undefined;

  /** Taken from the present value when absent. */
  datePrecision?: OrderMoreDatePrecision | ((draft: OrderDraft) => OrderMoreDatePrecision);
  /** What follows from a new date. A function gets the draft as it is by then. */
  onDateConfirm?(change: {
    draft: OrderDraft;
    value: string;
  }): Promise<PatchOrNothing | ((latest: OrderDraft) => OrderDraftPatch)>;

  textPanelConfirmButtonAutoWidth?: boolean;
  textPanelHeaderButtonTextAutoFit?: boolean;
  /** In milliseconds; 0 closes at once. */
  textPanelCloseDuration?: number;

  fetchOptions?(query: {
    term: string;
    draft: OrderDraft;
    executeSql: SqlRunner;
  }): Promise<readonly OrderMoreFieldOption[]>;
  /** Without it the option's value is set like a typed one. */
  onSelectOption?(draft: OrderDraft, option: OrderMoreFieldOption): OrderDraftPatch;
  /** The id behind the shown text: a text without one can't be saved. */
  getSelectionId?(draft: OrderDraft): unknown;
  /** Nothing can be typed. */
  selectOnly?: boolean;
  required?: boolean;
  mustMatchOption?: boolean;
  /** As `mustMatchOption` when absent. */
  autoSelectExactMatch?: boolean;
  /** What messages call the field; the label when absent. */
  validationLabel?: string;
  requiredMessage?: string;
  notFoundMessage?: string;
  /** Moves the message's arrow from a control at the row's end to the value before it. */
  validationTipBeforeSuffix?: boolean | ((message: string, draft: OrderDraft) => boolean);

  /** The field that takes the pressed row's place on screen, for rows that make way for others. */
  scrollToFieldOnPress?: string;
}

/** The last three edit nothing themselves. */
export type OrderMoreFieldType =
  | 'text'
  | 'numberInput'
  | 'autocomplete'
  | 'datePanel'
  | 'textPanel'
  | 'numberPanel'
  | 'readonly'
  | 'dynamicGroup'
  | 'action';

export type OrderMoreDatePrecision = 'day' | 'hour' | 'minute' | 'second';

/** May carry more for `onSelectOption`. */
export interface OrderMoreFieldOption {
  id: string;
  value: string;
}

export interface OrderMoreFieldPressContext {
  /** As it was at the press. */
  draft: OrderDraft;
  getLatestDraft(): OrderDraft;
  value: unknown;
  /** Of the form, not of the field. */
  editable: boolean;
  navigation?: AppNavigation;
  onDraftChange?: ChangeDraft;
}

export interface OrderMoreFieldRenderContext {
  /** As last drawn. */
  draft: OrderDraft;
  /** The newest: what a press or a typed key changes starts from it. */
  getDraft(): OrderDraft;
  value: unknown;
  /** Of the form, not of the field. */
  editable: boolean;
  onDraftChange?: ChangeDraft;
  onFieldFocus?: RevealOrderField;
  onFieldBlur?(): void;
  /** For the view whose place counts when the form scrolls to the row. */
  scrollAnchorRef: RefObject<ComponentRef<typeof View> | null>;
  /** Scrolls to `scrollToFieldOnPress`, as a press on the row does. */
  requestScrollOnPress(): void;
  /** Only while the form is about to scroll to this row. */
  onScrollAnchorLayout?(event: LayoutChangeEvent): void;
}

/** Brings a field into the visible part of the page. */
export type RevealOrderField = (
  target: RefObject<ComponentRef<typeof View> | null>,
  options?: RevealFocusedInputOptions,
) => void;
