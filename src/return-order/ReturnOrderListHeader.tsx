/*
 * Supplies the two header buttons of the return list: one leaves through `smartGoBack`, the other
 * runs the handler it is given, and the screen decides whether that second one appears.
 */
import { smartGoBack } from '#/bridge/nativeHelpers';
import { HeaderAddButton } from '#/ui/header/HeaderAddButton';
import { CustomBackButton } from '#/ui/header/navigationHeader';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';

export function ReturnOrderListHeaderBack({ navigation }: { navigation: AppNavigation }) {
  return <CustomBackButton onPress={() => smartGoBack(navigation)} />;
}

export function ReturnOrderListHeaderAdd({ onPress }: { onPress: () => void }) {
  const t = useTranslate();
  return <HeaderAddButton label={t('new_return')} onPress={onPress} />;
}
