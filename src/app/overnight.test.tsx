/*
 * Checks that screens left open past midnight reckon with the new day and not with the one on
 * which they were opened. Each test opens a screen at 23:50 on 31 December 2026, calls sleep to
 * put the clock at eight the next morning, then acts on the same screen and looks for the new
 * dates. The tests share one sample company and one faked clock.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { DateRangePicker } from '#/ui/date/DateRangePicker';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';

const evening = new Date(2026, 11, 31, 23, 50);
// All but the clock takes its real time. Before the company, whose messages are of the last days.
beforeAll(() => {
  // The listed timers stay real, so the waiting of findBy and waitFor goes on by itself while Date
  // gives the faked time.
  jest.useFakeTimers({
    now: evening,
    doNotFake: [
      ...(['nextTick', 'queueMicrotask', 'setImmediate', 'clearImmediate', 'performance', 'hrtime'] as const),
      ...(['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] as const),
      ...(['requestAnimationFrame', 'cancelAnimationFrame'] as const),
    ],
  });
});
const company = withSampleCompany({ purview: { SaleOrder: ['index'], ReturnSaleOrder: ['index'] } });
// Undoes the sleep of the test before, which would otherwise leave the next one starting in the
// morning.
beforeEach(() => jest.setSystemTime(evening));
afterAll(() => jest.useRealTimers());

const sleep = () => jest.setSystemTime(new Date(2027, 0, 1, 8));

describe('a page that was left open over the end of the year', () => {
  test('filters returns up to today', async () => {
    await openScreen(company, 'ReturnOrderList');
    fireEvent.press(await screen.findByText(`30${t('Day')}`));
    sleep();
    fireEvent.press(screen.getByRole('button', { name: t('more') }));
    // Thirty days back from 1 January; counted from the evening before, it would be 2026-12-01.
    expect(await screen.findByText('2026-12-02')).toBeOnTheScreen();
    expect(screen.getByText('2027-01-01')).toBeOnTheScreen();
  });

  test('opens a customer’s sales up to today', async () => {
    await openScreen(company, 'ClientDetail', { client: { id: '1' } });
    const sales = await screen.findByText(t('sales_history'));
    sleep();
    fireEvent.press(sales);
    await waitFor(() => expect(JSON.stringify(company.host.calls)).toContain('endDate=2027-01-01'));
  });

  test('tells the day of messages that have grown old, and offers today', async () => {
    await openScreen(company, 'MessageCenter');
    // Shows that times stood there before the sleep, so their absence afterwards means something.
    await screen.findAllByText(/^\d\d:\d\d$/);
    sleep();
    await act(async () => company.host.emit('MessageCenterChanged', {}));
    await screen.findAllByText('2026-12-31');
    expect(screen.queryByText(/^\d\d:\d\d$/)).toBeNull();

    fireEvent.press(screen.getByText(t('date')));
    // The faked clock stands still between calls, so both dates agree to the millisecond.
    expect(screen.UNSAFE_getByType(DateRangePicker).props.maximumDate).toEqual(new Date());
  });
});
