/*
 * Looks up warehouse and carrier names that were typed but not picked, and hands back a copy of
 * the form with the matches filled in. The lookups are registered as order choices and awaited
 * together.
 */
import { followOrderChoice, orderChoicesMade } from '#/order/form/orderChoices';
import { findNamed } from '#/ui/autocomplete/findNamed';
import type { FetchCompletions } from '#/ui/autocomplete/useCompletionRows';
import { textOf } from '#/utils/textOf';
import { getStorageLogisticsComplete, getStorageWarehouseComplete } from '../storageLookups';
import type { StorageEditForm } from './storageEditForm';

/** The form with the warehouse and the carrier chosen that were typed in full. */
export async function withNamedOptions(form: StorageEditForm): Promise<StorageEditForm> {
  const named = { ...form };
  async function choose(field: 'warehouse' | 'logistics', fetchDataApi: FetchCompletions) {
    const option = await findNamed(form[field].value, fetchDataApi);
    // Without a match the field keeps its typed text and its empty id.
    if (option) named[field] = { id: textOf(option.id), value: option.value };
  }
  const isTyped = ({ id, value }: StorageEditForm['warehouse']) => id === '' && value.trim() !== '';
  if (isTyped(form.warehouse)) followOrderChoice(choose('warehouse', getStorageWarehouseComplete));
  if (isTyped(form.logistics)) followOrderChoice(choose('logistics', getStorageLogisticsComplete));
  // Returning earlier would hand over the copy before choose has written to it.
  await orderChoicesMade();
  return named;
}
