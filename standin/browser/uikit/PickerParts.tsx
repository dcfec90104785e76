/*
 * Opens date and time pickers one at a time from a column of buttons and prints what each one
 * confirms. A single state value names the open picker, and each picker compares it with its own
 * name to decide whether it is visible. The range picker is drawn twice from one helper, with and
 * without its stacked header.
 */
import { useState } from 'react';
import { DateRangePicker } from '#/ui/date/DateRangePicker';
import { DateTimePickerPopup } from '#/ui/date/DateTimePickerPopup';
import { TimePicker } from '#/ui/date/TimePicker';
import { DateFormatter } from '#/utils/DateFormatter';
import { SampleButton, SamplePage } from './Sample';

type Picker = 'range' | 'stacked' | 'day' | 'minute' | 'second' | 'time';

export function PickerParts() {
  const [told, setTold] = useState('');
  // Undefined means that none is open. Holding one name instead of a flag for each picker rules
  // out two being visible together.
  const [open, setOpen] = useState<Picker>();
  // Serves as both ends of the initial range. The first two buttons set it in the same handler
  // that opens the picker, so React renders both changes at once.
  const [start, setStart] = useState<Date>();
  const close = () => setOpen(undefined);
  const range = (picker: 'range' | 'stacked') => (
    <DateRangePicker
      visible={open === picker}
      stackedHeader={picker === 'stacked'}
      headerAutoFit={picker === 'stacked'}
      initialStartDate={start}
      initialEndDate={start}
      onClose={close}
      onCancel={() => setTold('cancelled')}
      onConfirm={({ startDate, endDate }) => {
        // Confirming reports the range and then closes the picker here, whereas cancelling only
        // reports.
        setTold(`${DateFormatter.format(startDate)} – ${DateFormatter.format(endDate)}`);
        close();
      }}
    />
  );
  return (
    <SamplePage told={told}>
      <SampleButton
        label="Date range"
        onPress={() => {
          setStart(undefined);
          setOpen('range');
        }}
      />
      <SampleButton
        label="Date range from 31 March 2028"
        onPress={() => {
          // Months count from zero, so 2 is March.
          setStart(new Date(2028, 2, 31));
          setOpen('range');
        }}
      />
      <SampleButton label="Date range, stacked header" onPress={() => setOpen('stacked')} />
      {range('range')}
      {range('stacked')}
      {(['day', 'minute', 'second'] as const).map(precision => (
        <SampleButton key={precision} label={`To the ${precision}`} onPress={() => setOpen(precision)} />
      ))}
      {(['day', 'minute', 'second'] as const).map(precision => (
        <DateTimePickerPopup
          key={precision}
          visible={open === precision}
          precision={precision}
          title="Delivery"
          onClose={close}
          onConfirm={setTold}
        />
      ))}
      <SampleButton label="Time of day" onPress={() => setOpen('time')} />
      <TimePicker visible={open === 'time'} initialTime="08:30" onClose={close} onConfirm={setTold} />
    </SamplePage>
  );
}
