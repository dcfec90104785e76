/*
 * Renders one row inside the context and the swipe container that it needs, then checks how a
 * numeric phone number is written and which texts the search term marks.
 */
import { render, screen } from '@testing-library/react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { ListSwipeAction } from '#/ui/swipe/ListSwipeAction';
import { ClientListRow, ClientListRowContext, type ClientListRowContextValue } from './ClientListRow';

/**
 * The handlers do nothing because the test reads only what is drawn. With both permissions off,
 * the row builds no swipe buttons.
 */
const shared: ClientListRowContextValue = {
  openClientDetail() {},
  editClient() {},
  deleteClientItem: async () => {},
  resetActiveSwipe() {},
  hasEditPermission: false,
  hasDeletePermission: false,
  openClientCategory: false,
  searchValue: '6',
};

test('a phone number that the host sends as a number is shown, and only the customer’s own words are marked', () => {
  const client = {
    id: 1,
    comp_name: 'Iva Moda',
    mobile: 612,
    tax_no: '77',
    abbr_district_name: 'IT',
  };
  const row = (searchValue: string) => (
    <ClientListRowContext value={{ ...shared, searchValue }}>
      <GestureHandlerRootView>
        <ListSwipeAction enabled={false}>
          <ClientListRow client={client} />
        </ListSwipeAction>
      </GestureHandlerRootView>
    </ClientListRowContext>
  );
  render(row('iva'));
  expect(screen.getByText('TEL: 612')).toBeTruthy();
  // The label "P.IVA: " contains the term too, so a count of 1 shows that the label was left
  // unmarked.
  expect(screen.getAllByText(/^iva$/i)).toHaveLength(1);
  screen.rerender(row('6'));
  expect(screen.getByText('6')).toBeTruthy();
});
