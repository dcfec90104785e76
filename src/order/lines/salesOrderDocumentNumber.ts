import { firstConfigText, readFixedConfig } from './configReading';

/** Who gives a document its number, and whether that of a saved one may change. */
export interface OrderDocumentNumberPolicy {
  /** Typed by the user, proposed by the app and editable, or given by the server when it saves. */
  assignment: 'manual' | 'prefetch' | 'server';
  edit: 'editable' | 'readonly';
}

const assignments: Partial<Record<string, OrderDocumentNumberPolicy['assignment']>> = {
  '1': 'manual',
  '3': 'prefetch',
};

export function salesOrderDocumentNumberRule(): string {
  return firstConfigText(readFixedConfig, [
    'config.sale_doc_no_rules',
    'sale_doc_no_rules',
    'config.sale.sale_doc_no_rules',
  ]);
}

export function salesOrderDocumentNumberPolicy(): OrderDocumentNumberPolicy {
  const assignment = assignments[salesOrderDocumentNumberRule()];
  return assignment ? { assignment, edit: 'editable' } : { assignment: 'server', edit: 'readonly' };
}
