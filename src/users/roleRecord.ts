import type { ApiEnvelope } from '#/network/HttpClient';
import { isRecord } from '#/utils/isRecord';

export interface RolePriceOption {
  id: string;
  label: string;
  checked: boolean;
}

/** The body that stores a role. */
export type RoleRecord = Record<string, unknown>;

/** The prices that a new role sees. */
const USUAL_PRICES = [1, 2, 5];

export function normalizeRolePriceOptions(
  answer: ApiEnvelope,
  record: Record<string, unknown> | undefined,
  isEdit: boolean,
): RolePriceOption[] {
  const { config_role_price: offered } = dataOf(answer);
  const held = new Set(heldPrices(record));
  return Object.entries(isRecord(offered) ? offered : {}).map(([id, label]) => ({
    id,
    label: label == null ? '' : String(label),
    checked: isEdit ? held.has(id) : USUAL_PRICES.includes(Number(id)),
  }));
}

export function getNodeList(answer: ApiEnvelope): unknown {
  const { node, nodes, role } = dataOf(answer);
  return node ?? nodes ?? (isRecord(role) ? role.node : undefined);
}

export function isThirdLevel(answer: ApiEnvelope): boolean {
  const { fixed_config, config } = dataOf(answer);
  const given = fixed_config ?? config;
  const settings = isRecord(given) ? given : {};
  const level = isRecord(settings.config) ? settings.config.rights_level : undefined;
  return String(level ?? settings.rights_level) === '3';
}

export function insertedRoleId(answer: ApiEnvelope): string {
  const record = isRecord(answer.rs) ? answer.rs : {};
  return String(record.id ?? answer.id ?? answer.role_id ?? '');
}

function heldPrices(record: Record<string, unknown> = {}): string[] {
  if (Array.isArray(record.price)) {
    return record.price.map(entry => String(isRecord(entry) ? (entry.price_key ?? entry.id) : entry));
  }
  return Array.isArray(record.role_price) ? record.role_price.map(String) : [];
}

function dataOf(answer: ApiEnvelope): Record<string, unknown> {
  return isRecord(answer.data) ? answer.data : answer;
}
