import { isAccepted, isAcceptedWith, isRefused, isUnreadable, withNumericStatus } from '#/network/answers';
import { httpClient } from '#/network/HttpClient';
import { showToast } from '#/store/showToast';
import { normalizeCompleteResult } from '#/ui/autocomplete/useCompletionRows';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import type { LocalPrintConfig } from './localPrintConfig';

/** A number under which a print control on a PC registers, to get this company's print jobs. */
export interface VyBridgeItem {
  /** Empty when the server gave none: then it can't be deleted. */
  id: string;
  systemId: string;
  bridgeNo: string;
  name: string;
  value: string;
  /** The account's default. */
  selected: boolean;
}

export interface VyBridgeInfo {
  /** Where the print control finds the account's print jobs. */
  printDomain: string;
  printAgentDomain: string;
  encodeNo: string;
  defaultBridgeNo: string;
  list: readonly VyBridgeItem[];
}

/** Fails unless the server tells: an account without bridges is something else. */
export async function getVyPrintBridgeInfo(): Promise<VyBridgeInfo> {
  const answer = await httpClient.get('/Ajax/systemPrintBridgeIndex', undefined, { showToast: false });
  if (!isAcceptedWith('list', answer)) throw new Error('The print bridges could not be read');
  return normalizeVyBridgeInfo(answer);
}

/** The server chooses its number. None when it has refused; fails when it may have added one all the same. */
export async function addVyPrintBridge(): Promise<VyBridgeItem | undefined> {
  const answer = withNumericStatus(
    await httpClient.post(
      '/Ajax/systemPrintBridge',
      { action: 'insert' },
      // The page tells of failures; the client would also tell of one where the status is a text.
      { showLoading: true, showToast: false },
    ),
  );
  const bridge = isAccepted(answer) ? normalizeVyBridgeItem(answer.data) : undefined;
  if (!bridge && !isRefused(answer)) throw new Error('The new print bridge is unknown');
  return bridge;
}

/** One that is gone counts as deleted: each further try would be refused. Fails when nobody knows. */
export async function deleteVyPrintBridge(id: string): Promise<boolean> {
  const answer = await httpClient.post(
    '/Ajax/systemPrintBridge',
    { action: 'delete', id },
    { showLoading: true },
  );
  if (isAccepted(answer)) return true;
  const { list } = await getVyPrintBridgeInfo();
  // One always stays, so an empty list tells nothing.
  if (list.length === 0 || list.some(bridge => bridge.id === id)) {
    if (isUnreadable(answer)) showToast(t('request_failed'));
    return false;
  }
  // In place of the failure that was told.
  showToast(t('delete_success'));
  return true;
}

export function normalizeVyBridgeInfo(answer: unknown): VyBridgeInfo {
  const envelope = isRecord(answer) ? answer : {};
  const account = isRecord(envelope.rs) ? envelope.rs : {};
  const defaultBridgeNo = firstSet(account.default_bridge_no, account.defaultBridgeNo);
  return {
    printDomain: firstSet(account.print_domain, account.printDomain),
    printAgentDomain: firstSet(account.print_agent_domain, account.printAgentDomain),
    encodeNo: firstSet(account.encode_no, account.encodeNo),
    defaultBridgeNo,
    list: normalizeCompleteResult(envelope.list).flatMap(
      entry => normalizeVyBridgeItem(entry, defaultBridgeNo) ?? [],
    ),
  };
}

export function normalizeVyBridgeItem(entry: unknown, defaultBridgeNo = ''): VyBridgeItem | undefined {
  if (!isRecord(entry)) return undefined;
  const bridgeNo = firstSet(entry.bridge_no, entry.bridgeNo, entry.value, entry.name);
  if (bridgeNo === '') return undefined;
  return {
    id: textOf(entry.id),
    systemId: textOf(entry.system_id ?? entry.systemId),
    bridgeNo,
    name: bridgeNo,
    value: bridgeNo,
    selected: bridgeNo === defaultBridgeNo,
  };
}

/** The number that the device prints over, or an empty text. */
export function currentBridgeNo({ vy_bridge_no, vy_bridge_name }: LocalPrintConfig): string {
  return vy_bridge_no || vy_bridge_name;
}

export function hasValidDefaultBridge(local: LocalPrintConfig, info: VyBridgeInfo | undefined): boolean {
  const current = currentBridgeNo(local);
  return (
    current.trim() !== '' && info !== undefined && info.list.some(({ bridgeNo }) => bridgeNo === current)
  );
}

/** The account's default comes before what the device had; none for an empty list. */
export function defaultBridgeOf(
  { defaultBridgeNo, list }: VyBridgeInfo,
  current: string,
): string | undefined {
  const numbered = (wanted: string) => list.find(({ bridgeNo }) => bridgeNo === wanted);
  const found =
    numbered(defaultBridgeNo) ?? list.find(({ selected }) => selected) ?? numbered(current) ?? list[0];
  return found?.bridgeNo;
}

export function isDefaultBridge({ bridgeNo, selected }: VyBridgeItem, current: string): boolean {
  return current === '' ? selected : bridgeNo === current;
}

/** Marks the bridge of this number; none for an empty text. */
export function withDefaultBridge(info: VyBridgeInfo, defaultBridgeNo: string): VyBridgeInfo {
  const list = info.list.map(bridge => ({
    ...bridge,
    selected: defaultBridgeNo !== '' && bridge.bridgeNo === defaultBridgeNo,
  }));
  return { ...info, defaultBridgeNo, list };
}

/** A new bridge goes to the end, and isn't the default. */
export function withBridge(
  info: VyBridgeInfo | undefined,
  added: VyBridgeItem,
  current: string,
): VyBridgeInfo {
  const { list, ...account } = info ?? { ...noBridges, defaultBridgeNo: current };
  const others = list.filter(({ bridgeNo }) => bridgeNo !== added.bridgeNo);
  return { ...account, list: [...others, { ...added, selected: false }] };
}

/**
 * Without the deleted bridge. If it was the default, the one that is left takes its place; of several the user chooses.
 */
export function withoutBridge(info: VyBridgeInfo, deleted: VyBridgeItem, current: string): VyBridgeInfo {
  const list = info.list.filter(({ id }) => id !== deleted.id);
  const wasDefault = [current, info.defaultBridgeNo].includes(deleted.bridgeNo) || deleted.selected;
  const next = list.length === 1 ? (list[0]?.bridgeNo ?? '') : '';
  return withDefaultBridge({ ...info, list }, wasDefault ? next : current);
}

const noBridges: VyBridgeInfo = {
  printDomain: '',
  printAgentDomain: '',
  encodeNo: '',
  defaultBridgeNo: '',
  list: [],
};

/** The first value that says something: the server writes 0 or false for none. */
function firstSet(...values: unknown[]): string {
  return textOf(values.find(Boolean));
}
