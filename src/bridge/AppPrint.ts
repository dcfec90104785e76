import { callAppNativeMethodWithContext } from './appChannels';

export interface PrintRequest {
  /** The saved document. */
  resource: { type: 'salesOrder' | 'returnSaleOrder' | 'stockInOrder'; id: string };
  printType: 'order' | 'sticker' | 'waybill' | 'invoice' | 'returnInvoice' | 'cmr';
  language?: string;
  /** Digits. */
  printCopies?: string;
  /** Of a waybill. */
  pageNo?: string;
  invoiceId?: string | number;
  /** The return whose invoice a sale's "returnInvoice" is. */
  returnSaleOrderId?: string | number;
}

/** Settles when the host has taken the document; a failure is the caller's. */
export function printWithContext(request: PrintRequest, context?: unknown): Promise<unknown> {
  return callAppNativeMethodWithContext('AppPrint', 'print', request, null, context);
}

export const AppPrint = { print: (request: PrintRequest) => printWithContext(request) };
