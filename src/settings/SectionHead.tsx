/*
 * Draws the heading of a settings section: the translated title, announced as a header, followed
 * by whatever the caller puts beside it.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { settingStyles as styles } from './settingStyles';

interface Props {
  /** A key of the language table. */
  title: string;
  /**
   * Drawn after the title within the same head.
   */
  children?: ReactNode;
}

export function SectionHead({ title, children }: Props) {
  const t = useTranslate();
  return (
    <View style={styles.sectionHead}>
      <Text accessibilityRole="header" style={styles.sectionTitle}>
        {t(title)}
      </Text>
      {children}
    </View>
  );
}
