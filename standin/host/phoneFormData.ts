import { phoneFile } from './phoneFiles';

/** What the phone's forms take in place of a file's content. */
interface DescribedFile {
  uri: string;
  name?: string;
  type?: string;
}

/** The phone reads a described file when it sends the form. */
export class PhoneFormData extends FormData {
  override append(name: string, value: string | Blob | DescribedFile, fileName?: string): void {
    if (typeof value !== 'object' || value instanceof Blob) {
      if (fileName === undefined) super.append(name, value as string);
      else super.append(name, value as Blob, fileName);
      return;
    }
    const { uri, type, name: ownName = 'file' } = value;
    super.append(name, new Blob([contentOf(uri)], { type }), ownName);
  }
}

/** Of a file that the phone doesn't have the address stands for the content. */
function contentOf(uri: string): BlobPart {
  const file = phoneFile(uri);
  if (file) return file;
  const [, base64] = uri.match(/^data:[^,]*;base64,(.*)$/) ?? [];
  if (base64 === undefined) return new TextEncoder().encode(uri);
  return Uint8Array.from(atob(base64), byte => byte.charCodeAt(0));
}
