import { useAppStore } from '#/store/useAppStore';
import { DateFormat } from '#/utils/DateFormatter';
import { isRecord } from '#/utils/isRecord';

/** The form in which the signed-in user reads and writes dates. */
export function userDateFormat(fixConfiguration = useAppStore.getState().fixConfiguration): DateFormat {
  const user = fixConfiguration.login_user;
  return isRecord(user) && user.digital_format === 'eur' ? DateFormat.EUROPEAN_SLASH : DateFormat.ISO;
}
