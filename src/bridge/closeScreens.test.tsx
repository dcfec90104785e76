/*
 * Runs both back functions against a real stack navigator and checks which screens stay open and
 * whether the host was asked. Each `Screen` leaves its navigation in `navigations`, so that the
 * test can act for a screen that is covered or already closed. The steps share one stack, so each
 * expectation depends on those before it.
 */
import { NavigationContainer, type ParamListBase } from '@react-navigation/native';
import { createStackNavigator, type StackNavigationProp } from '@react-navigation/stack';
import { act, render } from '@testing-library/react-native';
import { installTestHost } from '#standin/jest/host';
import { smartGoBack } from './nativeHelpers';
import { smartGoBackWithContext } from './nativeRouter';

type Navigation = StackNavigationProp<ParamListBase>;

const Stack = createStackNavigator<ParamListBase>();
const names = ['List', 'Form', 'Picker'];
/**
 * An entry stays after its screen has closed, which the repeated calls below need; mounting the
 * screens again overwrites it.
 */
const navigations: Record<string, Navigation> = {};
const Screen = ({ navigation, route }: { navigation: Navigation; route: { name: string } }) => {
  navigations[route.name] = navigation;
  return null;
};

/** A list, its form, and a picker over the form. */
async function openAll() {
  const host = installTestHost();
  render(
    <NavigationContainer>
      <Stack.Navigator screenOptions={{ animation: 'none' }}>
        {names.map(name => (
          <Stack.Screen key={name} name={name} component={Screen as never} />
        ))}
      </Stack.Navigator>
    </NavigationContainer>,
  );
  // Each step is awaited so that the new screen has rendered and stored its navigation; otherwise
  // the `?.` on the next line would silently skip the step.
  await act(async () => navigations.List?.navigate('Form'));
  await act(async () => navigations.Form?.navigate('Picker'));
  const open = () => navigations.List?.getState().routes.map(({ name }) => name);
  return { open, asked: () => host.calls.map(({ method }) => method) };
}

test.each([
  ['smartGoBack', smartGoBack],
  ['smartGoBackWithContext', smartGoBackWithContext],
])('%s closes the screen that calls it, and no other', async (_, leave) => {
  // The navigator complains in development when there is nothing to close.
  jest.spyOn(console, 'error').mockImplementation();
  const { open, asked } = await openAll();
  const leaveFrom = (name: string) => act(async () => leave(navigations[name] as Navigation));
  await leaveFrom('List');
  expect(open()).toEqual(['List', 'Form', 'Picker']);
  await leaveFrom('Form');
  expect(open()).toEqual(['List', 'Picker']);
  await leaveFrom('Form');
  expect(open()).toEqual(['List', 'Picker']);
  await leaveFrom('Picker');
  await leaveFrom('Picker');
  expect(open()).toEqual(['List']);
  expect(asked()).toEqual([]);
  // `List` is now in front with nothing below it, so this is the first call that reaches the host.
  await leaveFrom('List');
  expect(asked()).toEqual(['goBack']);
  jest.restoreAllMocks();
});
