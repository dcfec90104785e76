/*
 * Draws the quantity total and, when the model shows money, the amount total, each under its
 * label. Widths are computed from the row context instead of from the text, so that the figures
 * line up with the columns in the rows below.
 */
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { amountDisplayText } from './LineFigures';
import { useSelectedProductsRow } from './SelectedProductsRowContext';
import { orderSelectedProductsStyles, TOTAL_WIDTH } from './selectedProductsStyles';

interface Props {
  totals: { totalQuantityText: string; totalAmountText: string };
  /** A quantity without an amount beside it takes both columns. */
  fillsAmount?: boolean;
}

/** Labels and totals, each over its column of the rows. */
export function HeaderFigures({ totals, fillsAmount = false }: Props) {
  const t = useTranslate();
  const { model, infoWidth } = useSelectedProductsRow();
  // The width of one column. With money hidden and the fill flag set, the quantity gets two: a
  // column of 90 becomes 180. While money is shown the flag changes nothing.
  const width = infoWidth * TOTAL_WIDTH;
  return (
    <View style={styles.figures}>
      <Figure
        label={t(model.quantityLabelKey)}
        text={totals.totalQuantityText}
        width={fillsAmount && !model.showMoney ? 2 * width : width}
      />
      {model.showMoney && (
        <Figure label={t('Sum')} text={amountDisplayText(totals.totalAmountText)} width={width} />
      )}
    </View>
  );
}

/**
 * The label is cut to one line, while a long total may take a second.
 */
function Figure({ label, text, width }: { label: string; text: string; width: number }) {
  return (
    <View style={[styles.figure, { width }]}>
      <Text
        numberOfLines={1}
        style={[orderSelectedProductsStyles.headerText, orderSelectedProductsStyles.headerLabel]}
      >
        {label}
      </Text>
      <Text numberOfLines={2} style={orderSelectedProductsStyles.headerText}>
        {text}
      </Text>
    </View>
  );
}

/**
 * Without shrinking, the computed widths hold even when a long text stands beside the figures.
 */
const styles = StyleSheet.create({
  figures: { flexDirection: 'row', flexShrink: 0 },
  figure: { paddingLeft: 12 },
});
