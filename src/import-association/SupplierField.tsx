/*
 * A required form row in which a supplier can be typed or picked from suggestions. The text is
 * looked up by `fetchSupplierOptions`, and a choice goes to `onChange` as one object with id, name
 * and currency.
 */
import { StyleSheet } from 'react-native';
import type { CompleteQuery } from '#/data/autoCompleteSources';
import { fetchSupplierCandidates } from '#/instock-lookups/supplierCandidates';
import { FormRow } from '#/ui/form/FormRow';
import { useTranslate } from '#/ui/language/useTranslate';
import { textOf } from '#/utils/textOf';
import { AssociationField } from './AssociationField';
import type { SupplierOption } from './importSuppliers';

interface Props {
  id: string;
  /** For those who can't see whose line it is. */
  productNo?: string;
  value: string;
  /** Without an id for text that was typed, or emptied. */
  onChange: (supplier: SupplierOption) => void;
}

/**
 * Only the first page is asked for, at offset 0, so a supplier beyond these is found by typing
 * more of the name.
 */
const SHOWN_SUPPLIERS = 40;

export function SupplierField({ id, productNo = '', value, onChange }: Props) {
  const t = useTranslate();
  return (
    <FormRow label="supplier2" required={true}>
      <AssociationField
        id={id}
        label={`${t('supplier2')} ${productNo}`.trim()}
        value={value}
        placeholder=""
        fetchDataApi={fetchSupplierOptions}
        onChoose={(choice, { currencyId }) =>
          onChange({ id: choice.id, value: choice.name, currencyId: textOf(currencyId) })
        }
        style={styles.field}
      />
    </FormRow>
  );
}

/**
 * The currency travels along with the option, so that choosing a supplier needs no second look-up
 * to learn it.
 */
async function fetchSupplierOptions({ term }: CompleteQuery): Promise<SupplierOption[]> {
  const { suppliers } = await fetchSupplierCandidates(term, { limit: SHOWN_SUPPLIERS, offset: 0 });
  return suppliers.map(({ id, comp_name, currency_id }) => ({
    id,
    value: comp_name,
    currencyId: currency_id,
  }));
}

const styles = StyleSheet.create({ field: { flex: 1 } });
