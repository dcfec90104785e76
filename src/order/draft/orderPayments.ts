export interface PaymentDetail {
  /** The server's id of a saved payment. */
  id?: string;
  paidTypeId: string;
  paidTypeName: string;
  /** Negative for change. */
  amount: number;
  bankId?: string;
  accountName?: string;
  billNo: string;
  billNoName: string;
  billDate: string;
  billDateName: string;
  /** "1": this way of paying asks for an account, a bill number, a date. */
  multipleAccounts: string;
  serialNumber: string;
  arrivalDate: string;
  showTitle: string;
  /** Money handed back to the customer. */
  isChange?: boolean;
  remark?: string;
}

export interface ExtraCharge {
  /** Of the kind of fee: one order may hold several of a kind. */
  id: string;
  name: string;
  amount: number;
}
