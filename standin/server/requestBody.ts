/*
 * Turns the body of a request into nested fields. The bytes are read to the end first, then the
 * content type decides: JSON is parsed as it is, while multipart and URL-encoded forms become
 * pairs of name and value that are nested by their bracketed names.
 */
import type { IncomingMessage } from 'node:http';

export type Fields = Record<string, unknown>;

/** The fields of a request body, whatever it is encoded as; bracketed names become nested records and lists. */
export async function readBody(request: IncomingMessage): Promise<Fields> {
  const bytes = await readBytes(request);
  // Comes before the JSON branch, since JSON.parse throws on empty text.
  if (bytes.length === 0) return {};
  const type = request.headers['content-type'] ?? '';
  if (type.startsWith('application/json')) return JSON.parse(bytes.toString('utf8'));
  const boundary = type.match(/boundary="?([^";]+)/)?.[1];
  if (boundary) return nestFields(multipartFields(bytes, boundary));
  return nestFields(new URLSearchParams(bytes.toString('utf8')));
}

/** By hand, because the tests' own form reading stands in the server's place too. A file comes as its bytes. */
function multipartFields(bytes: Buffer, boundary: string): [string, unknown][] {
  const fields: [string, unknown][] = [];
  const mark = Buffer.from(`--${boundary}`);
  // The 2 skips the line break after the boundary.
  let start = bytes.indexOf(mark) + mark.length + 2;
  for (let end = bytes.indexOf(mark, start); end > 0; end = bytes.indexOf(mark, start)) {
    const headerEnd = bytes.indexOf('\r\n\r\n', start);
    const header = bytes.toString('utf8', start, headerEnd);
    // Leaves out the blank line after the headers, 4 bytes, and the line break before the next
    // boundary, 2 bytes.
    const content = bytes.subarray(headerEnd + 4, end - 2);
    const name = header.match(/name="([^"]*)"/)?.[1] ?? '';
    fields.push([name, header.includes('filename=') ? content : content.toString('utf8')]);
    start = end + mark.length + 2;
  }
  return fields;
}

/** "detail[0][product_id]=12" gives {detail: [{product_id: "12"}]}. */
export function nestFields(pairs: Iterable<[string, unknown]>): Fields {
  const fields: Fields = {};
  for (const [name, value] of pairs) {
    // "detail[0][product_id]" becomes detail, 0 and product_id.
    const keys = name.replace(/]$/, '').split(/]?\[/);
    const last = keys.pop();
    let record = fields;
    for (const key of keys) {
      const nested = typeof record[key] === 'object' && record[key] ? record[key] : {};
      record[key] = nested;
      record = nested as Fields;
    }
    // "sizes[]" takes the next place.
    record[last || Object.keys(record).length] = value;
  }
  return listed(fields) as Fields;
}

function listed(value: unknown): unknown {
  // File bytes pass through whole; otherwise they would be taken apart entry by entry.
  if (typeof value !== 'object' || value === null || Buffer.isBuffer(value)) return value;
  const entries = Object.entries(value).map(([key, nested]) => [key, listed(nested)] as const);
  // Keys must run 0, 1, 2 without a gap to become a list; an empty record stays a record.
  const isList = entries.length > 0 && entries.every(([key], at) => key === String(at));
  return isList ? entries.map(([, nested]) => nested) : Object.fromEntries(entries);
}

async function readBytes(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk);
  return Buffer.concat(chunks);
}
