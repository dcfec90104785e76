import { smartGoBack } from '#/bridge/nativeHelpers';
import { CustomBackButton } from '#/ui/header/navigationHeader';
import { PlusIcon } from '#/ui/icons/PlusIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import type { AppNavigation } from '#/ui/ScreenProps';

export function ReturnOrderListHeaderBack({ navigation }: { navigation: AppNavigation }) {
  return <CustomBackButton onPress={() => smartGoBack(navigation)} />;
}

export function ReturnOrderListHeaderAdd({ onPress }: { onPress: () => void }) {
  const t = useTranslate();
  return (
    <Pressable accessibilityRole="button" accessibilityLabel={t('new_return')} hitSlop={10} onPress={onPress}>
      <PlusIcon />
    </Pressable>
  );
}
