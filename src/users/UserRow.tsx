/*
 * Draws the rows of the user and role lists and decides which fields stand for an account's name
 * and role. A supplier account takes both from other fields than a company user does. The rows
 * hold no state and pass presses on to their callbacks.
 */
import { View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { LockIcon } from './userIcons';
import { userPermissionStyles as styles } from './userPermissionStyles';
import type { RoleIndexItem, UserIndexItem } from './userServices';

/**
 * The server's date for an account without a login; it is a filled text, so a check for emptiness
 * alone would let it through.
 */
const NEVER = '0000-00-00 00:00:00';

/**
 * Compared as text because the type may arrive as a number or a text.
 */
export function isSupplierAccount(user: UserIndexItem): boolean {
  return String(user.user_type) === '6';
}

/**
 * Falls back to an empty text only for null or undefined, so the result can be used as an
 * accessibility label.
 */
export function displayName(user: UserIndexItem): string {
  return (isSupplierAccount(user) ? user.factory_name : user.real_name) ?? '';
}

interface UserRowProps {
  user: UserIndexItem;
  onPress: () => void;
  /**
   * Called by the lock icon, which is drawn only while `is_lock` reads '6'.
   */
  onUnlock: () => void;
}

export function UserRow({ user, onPress, onUnlock }: UserRowProps) {
  const t = useTranslate();
  const role = isSupplierAccount(user) ? user.dd_user_type : user.role_name;
  // The raw time decides whether the line appears; the line itself shows the formatted
  // `fmd_last_login_time`.
  const hasLoggedIn = Boolean(user.last_login_time) && user.last_login_time !== NEVER;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={displayName(user)}
      onPress={onPress}
      style={({ pressed }) => [styles.record, pressed && styles.pressedRecord]}
    >
      <View style={styles.recordHead}>
        <Text style={styles.recordName}>{displayName(user)}</Text>
        <View style={styles.recordAccount}>
          {String(user.is_lock) === '6' && (
            <Pressable
              accessibilityRole="imagebutton"
              accessibilityLabel={t('confirm_unlock_user')}
              hitSlop={13}
              onPress={onUnlock}
            >
              <LockIcon />
            </Pressable>
          )}
          <Text numberOfLines={1} style={styles.recordPhone}>
            {user.user_name}
          </Text>
        </View>
      </View>
      <Text style={styles.recordText}>
        {`${t('role')}: `}
        <Text style={[styles.recordText, styles.recordRole]}>{role}</Text>
      </Text>
      <Text style={styles.recordText}>{`${t('createTime')}: ${user.fmd_create_time ?? ''}`}</Text>
      {hasLoggedIn && (
        <Text style={styles.recordText}>{`${t('login')}: ${user.fmd_last_login_time ?? ''}`}</Text>
      )}
      {user.comments ? <Text style={styles.recordText}>{user.comments}</Text> : null}
    </Pressable>
  );
}

interface RoleRowProps {
  role: RoleIndexItem;
  /** Absent for the administrators' role, which nobody edits. */
  onPress?: () => void;
}

export function RoleRow({ role, onPress }: RoleRowProps) {
  const t = useTranslate();
  // With `||` an empty `comment` also gives way to `comments`; if both are empty, the line is left
  // out.
  const comment = role.comment || role.comments;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={role.role_name}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [styles.record, pressed && styles.pressedRecord]}
    >
      <Text style={styles.recordName}>{role.role_name}</Text>
      <Text style={styles.recordText}>{`${t('pricePermission')}: ${role.dd_role_type ?? ''}`}</Text>
      {comment ? <Text style={styles.recordText}>{comment}</Text> : null}
    </Pressable>
  );
}
