/*
 * Draws the part of the user form that limits logins: address, idle timeout, weekdays, days of the
 * month and hours. The values live in the form, and each edit goes back through `patchUserForm` as
 * a whole new value, so lists are rebuilt and never changed in place. The hours are the exception
 * to editing on the spot: a press scrolls the field into view and tells the parent which of the
 * two times to ask for. The monthly limits form a list of rows without ids, to which the code
 * gives keys that survive an insertion.
 */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { measurePlace } from '#/ui/anchored/useAnchorFrame';
import { CustomDropdown } from '#/ui/dropdown/CustomDropdown';
import { ChoiceText } from '#/ui/form/ChoiceText';
import { formStyles } from '#/ui/form/formStyles';
import { smallBeyond } from '#/ui/form/smallBeyond';
import { TextRow } from '#/ui/form/TextRow';
import { Tick } from '#/ui/form/Tick';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import { CloseIcon } from '#/ui/icons/CloseIcon';
import { PlusIcon } from '#/ui/icons/PlusIcon';
import type { MeasureField } from '#/ui/keyboard/needScroll';
import type { FormScroll } from '#/ui/keyboard/useFormScroll';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { ClockIcon } from './userIcons';
import { userPermissionStyles as styles } from './userPermissionStyles';
import { EMPTY_WEEKLY_LIMIT, MONTH_WEEK_OPTIONS, WEEKDAY_OPTIONS, type WeeklyLimit } from './userRecord';
import type { UserForm } from './useUserForm';

/**
 * Tells the parent which end of the daily span was pressed.
 */
export type TimeTarget = 'start' | 'end';

interface Props {
  form: UserForm;
  scroll: FormScroll;
  /**
   * The time picker belongs to the parent. Here a chosen time shows up through `form.user`, so
   * this call returns nothing.
   */
  onPickTime: (target: TimeTarget) => void;
}

/** When and from where the user may log in. */
export function LoginSettings({ form, scroll, onPickTime }: Props) {
  // Both ends of the daily span scroll under the one name `dailyLoginTime`, as they share a line.
  const t = useTranslate();
  const { user, patchUserForm } = form;
  // Holds the keys of the ticked days. Ticking appends a key and unticking filters it out, so the
  // order is that of the presses: Monday ticked after Friday stands behind it.
  const weekdays = user.weekly_allowed_date;
  return (
    <>
      <Text style={formStyles.sectionTitle}>{t('loginSetting')}</Text>
      <TextRow
        label="userIP"
        placeholder={t('userIpPlaceHolder')}
        value={user.user_ip}
        onChangeText={user_ip => patchUserForm({ user_ip })}
        scrollRequest={scroll.textField('userIp')}
      />
      <TextRow
        label="timeoutAutoLogout"
        unit="minutes"
        keyboardType="number-pad"
        value={user.system_timeout}
        onChangeText={system_timeout => patchUserForm({ system_timeout })}
        scrollRequest={scroll.textField('systemTimeout')}
      />
      <View style={styles.block}>
        <Text style={styles.blockTitleText}>{t('weekly_login_date')}</Text>
        <View style={styles.ticks}>
          {WEEKDAY_OPTIONS.map(({ key, label }) => (
            <Tick
              key={key}
              label={t(label)}
              checked={weekdays.includes(key)}
              onPress={() =>
                patchUserForm({
                  weekly_allowed_date: weekdays.includes(key)
                    ? weekdays.filter(day => day !== key)
                    : [...weekdays, key],
                })
              }
            />
          ))}
        </View>
      </View>
      <MonthlyLimits form={form} />
      <View style={styles.block}>
        <Text style={styles.blockTitleText}>{t('daily_login_time')}</Text>
        <View style={styles.times}>
          <TimeButton
            time={user.daily_start_time}
            placeholder={t('start_time')}
            onPress={measure => {
              // The button's own measuring function goes along, as a button has no text field
              // whose place could be looked up. The scrolling is asked for before the parent is
              // told to pick.
              scroll.show('dailyLoginTime', measure);
              onPickTime('start');
            }}
          />
          <Text style={formStyles.unit}>{t('time_to')}</Text>
          <TimeButton
            time={user.daily_end_time}
            placeholder={t('end_time')}
            onPress={measure => {
              scroll.show('dailyLoginTime', measure);
              onPickTime('end');
            }}
          />
        </View>
      </View>
    </>
  );
}

/**
 * Rows are addressed by their index, for they have no ids. Deleting the last remaining row puts a
 * blank one in its place, so there is still one to fill in.
 */
function MonthlyLimits({ form }: Pick<Props, 'form'>) {
  const t = useTranslate();
  // Whether the rows are unfolded is held by the form and not here, so other users of the form can
  // read or set it.
  const { user, patchUserForm, areLimitsShown, showLimits } = form;
  const limits = user.weekly_limit;
  // The argument is named after the form's column, so it can be passed on in shorthand. Callers
  // must hand over the complete list, not one row.
  const change = (weekly_limit: WeeklyLimit[]) => patchUserForm({ weekly_limit });
  // Copies the row at `index` with the changed part laid over it and passes the others on as the
  // same objects. Choosing a week thus leaves that row's day alone.
  const changeRow = (index: number, part: Partial<WeeklyLimit>) =>
    change(limits.map((limit, at) => (at === index ? { ...limit, ...part } : limit)));
  // Translates both option lists in one go. Taking them out of a mapped array leaves the type
  // checker unsure that they exist, hence the fallbacks where they are used.
  const [weeks, days] = [MONTH_WEEK_OPTIONS, WEEKDAY_OPTIONS].map(options =>
    options.map(({ key, label }) => ({ key, label: t(label) })),
  );
  // The rows have nothing but their place; a new one comes on top.
  const [firstKey, setFirstKey] = useState(0);

  return (
    <View style={styles.block}>
      <View style={styles.blockHead}>
        <Pressable
          accessibilityRole="button"
          accessibilityState={{ expanded: areLimitsShown }}
          onPress={() => showLimits(!areLimitsShown)}
          style={styles.blockTitle}
        >
          <Text style={styles.blockTitleText}>{t('special_login_limit')}</Text>
          <View style={areLimitsShown && styles.upsideDown}>
            <ChevronDownIcon />
          </View>
        </Pressable>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('add')}
          hitSlop={8}
          onPress={() => {
            // Adding also unfolds the list, or the new row would appear out of sight.
            showLimits(true);
            // Lowers the first key by one for the row put on top. Rows with the keys 0 and 1
            // become -1, 0 and 1: the old ones keep theirs, and React leaves them mounted with
            // their state. With the plain index as key, each row would take over the state of the
            // one above.
            setFirstKey(firstKey - 1);
            // A copy, so that the rows don't share the constant's object. `limits` is the list of
            // this render, and `index` in the handlers below refers to the same one.
            change([{ ...EMPTY_WEEKLY_LIMIT }, ...limits]);
          }}
          style={styles.roundButton}
        >
          <PlusIcon width={20} height={20} color={normalColors.themePrimary} />
        </Pressable>
      </View>
      {areLimitsShown &&
        limits.map((limit, index) => (
          <View
            // biome-ignore lint/suspicious/noArrayIndexKey: see above
            key={firstKey + index}
            style={styles.limit}
          >
            <Text style={[formStyles.choice, smallBeyond(t('monthly'), 4)]}>{t('monthly')}</Text>
            <CustomDropdown
              actions={weeks ?? []}
              modelValue={limit.week}
              onSelect={({ key }) => changeRow(index, { week: key })}
              triggerStyle={styles.limitTrigger}
            >
              <ChoiceText
                label={weeks?.find(({ key }) => key === limit.week)?.label}
                placeholder={t('Please select')}
              />
            </CustomDropdown>
            <CustomDropdown
              actions={days ?? []}
              modelValue={limit.day}
              onSelect={({ key }) => changeRow(index, { day: key })}
              triggerStyle={styles.limitTrigger}
            >
              <ChoiceText
                label={days?.find(({ key }) => key === limit.day)?.label}
                placeholder={t('Please select')}
              />
            </CustomDropdown>
            <View style={styles.limitEnd}>
              <Text style={[formStyles.choice, smallBeyond(t('not_allowed_to_log_in'), 8)]}>
                {t('not_allowed_to_log_in')}
              </Text>
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={t('delete')}
                hitSlop={8}
                onPress={() =>
                  change(
                    limits.length > 1 ? limits.filter((_, at) => at !== index) : [{ ...EMPTY_WEEKLY_LIMIT }],
                  )
                }
                style={styles.roundButton}
              >
                <CloseIcon width={18} height={18} />
              </Pressable>
            </View>
          </View>
        ))}
    </View>
  );
}

interface TimeButtonProps {
  time: string;
  placeholder: string;
  /**
   * Gets a function that measures the button on demand, rather than a place that might be outdated
   * by the time it is used.
   */
  onPress: (measure: MeasureField) => void;
}

/**
 * Shows a time or, while there is none, what to enter. The ref is read when the measuring function
 * is called, so it finds the mounted view.
 */
function TimeButton({ time, placeholder, onPress }: TimeButtonProps) {
  const button = useRef<View>(null);
  // An empty time counts as none. The text that is really shown decides on the small style, so a
  // long placeholder may shrink where a time such as 08:30 doesn't.
  const text = time || placeholder;
  return (
    <Pressable
      ref={button}
      accessibilityRole="button"
      onPress={() => onPress(callback => measurePlace(button.current, callback))}
      style={styles.time}
    >
      <Text style={[formStyles.choice, !time && formStyles.placeholder, smallBeyond(text, 8)]}>{text}</Text>
      <ClockIcon />
    </Pressable>
  );
}
