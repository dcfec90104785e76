import type { ApiEnvelope } from '#/network/HttpClient';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import {
  buildPermissionTreeFromRoleNode,
  buildRoleFlowMap,
  getSelectedRoleNodeIds,
  hasThirdLevel,
  type PermissionNode,
} from './permissionTree';
import type { RecordContent } from './recordSaving';

export interface RolePriceOption {
  id: string;
  label: string;
  checked: boolean;
}

/** A role as its form edits it. */
export interface EditedRole {
  role_name: string;
  comment: string;
  prices: RolePriceOption[];
  tree: readonly PermissionNode[];
  isThreeLevel: boolean;
}

/** The prices that a new role sees. */
const USUAL_PRICES = [1, 2, 5];

/** From the answer for an existing role, whose `record` stands in it, or for a new one. */
export function roleFromAnswer(answer: ApiEnvelope, record?: Record<string, unknown>): EditedRole {
  const granted = record ? getSelectedRoleNodeIds(record) : [];
  return {
    role_name: textOf(record?.role_name),
    comment: textOf(record?.comment),
    prices: normalizeRolePriceOptions(answer, record, record !== undefined),
    tree: buildPermissionTreeFromRoleNode(getNodeList(answer), granted),
    isThreeLevel: isThirdLevel(answer),
  };
}

/** What stores the role. */
export function roleContent(role: EditedRole, rightsLevel: unknown): RecordContent {
  return {
    role_name: role.role_name,
    comment: role.comment,
    role_type: '1',
    is_admin: '0',
    role_price: role.prices.filter(({ checked }) => checked).map(price => price.id),
    flow: buildRoleFlowMap(role.tree, role.isThreeLevel || hasThirdLevel(role.tree), rightsLevel),
  };
}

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
