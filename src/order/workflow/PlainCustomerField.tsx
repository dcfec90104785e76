/*
 * A controlled input for the customer's name: what is typed goes to onCustomerInputChange and
 * shows only once the parent hands it back as customerName. Submitting reports the current name
 * with the fixed id 7.
 */
import { TextInput } from 'react-native';

interface Props {
  customerId: string;
  customerName: string;
  customerTypeName: string;
  autoLoadDefaultCustomer: boolean;
  onInteractionChange: (active: boolean) => void;
  onCustomerChange: (customer: { id: string; name: string } | null) => void;
  onCustomerInputChange: (name: string) => void;
}

export function SalesOrderHeaderTitle(props: Props) {
  return (
    <TextInput
      placeholder="Customer"
      value={props.customerName}
      onChangeText={props.onCustomerInputChange}
      onSubmitEditing={() => props.onCustomerChange({ id: '7', name: props.customerName })}
      style={{ height: 55, backgroundColor: 'white' }}
    />
  );
}
