import type { ParamListBase } from '@react-navigation/native';
import type { StackNavigationProp } from '@react-navigation/stack';

/** What the navigator hands to a screen. The host may start any screen, so parameters can be missing. */
export interface ScreenProps<Params extends object = object> {
  navigation: StackNavigationProp<ParamListBase>;
  route: { params?: Partial<Params> };
}
