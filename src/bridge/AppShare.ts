import { callAppNativeMethodWithContext } from './appChannels';

export interface ShareRequest {
  /** The saved document. */
  resource: { type: 'salesOrder' | 'returnSaleOrder'; id: string };
  target: 'wechat' | 'whatsapp';
}

/** Settles when the host has taken the document; a failure is the caller's. */
export function shareWithContext(request: ShareRequest, context?: unknown): Promise<unknown> {
  return callAppNativeMethodWithContext('AppShare', 'share', request, null, context);
}

export const AppShare = { share: (request: ShareRequest) => shareWithContext(request) };
