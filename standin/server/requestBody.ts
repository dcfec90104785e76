import type { IncomingMessage } from 'node:http';

export type Fields = Record<string, unknown>;

/** The fields of a request body, whatever it is encoded as; bracketed names become nested records and lists. */
export async function readBody(request: IncomingMessage): Promise<Fields> {
  const bytes = await readBytes(request);
  if (bytes.length === 0) return {};
  const type = request.headers['content-type'] ?? '';
  if (type.startsWith('application/json')) return JSON.parse(bytes.toString('utf8'));
  if (type.startsWith('multipart/form-data')) {
    const form = await new Response(new Uint8Array(bytes), { headers: { 'Content-Type': type } }).formData();
    return nestFields(form as unknown as Iterable<[string, unknown]>);
  }
  return nestFields(new URLSearchParams(bytes.toString('utf8')));
}

/** "detail[0][product_id]=12" gives {detail: [{product_id: "12"}]}. */
export function nestFields(pairs: Iterable<[string, unknown]>): Fields {
  const fields: Fields = {};
  for (const [name, value] of pairs) {
    const keys = name.split(/[[\]]+/).filter(key => key !== '');
    const last = keys.pop();
    if (last === undefined) continue;
    let record = fields;
    for (const key of keys) {
      const nested = typeof record[key] === 'object' && record[key] ? record[key] : {};
      record[key] = nested;
      record = nested as Fields;
    }
    record[last] = value;
  }
  return listed(fields) as Fields;
}

function listed(value: unknown): unknown {
  if (typeof value !== 'object' || value === null || value instanceof Blob) return value;
  const entries = Object.entries(value).map(([key, nested]) => [key, listed(nested)] as const);
  const isList = entries.length > 0 && entries.every(([key], at) => key === String(at));
  return isList ? entries.map(([, nested]) => nested) : Object.fromEntries(entries);
}

async function readBytes(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk);
  return Buffer.concat(chunks);
}
