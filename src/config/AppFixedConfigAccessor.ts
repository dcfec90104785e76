import { type ConfigTree, isSwitchedOn, valueAtPath } from './configPaths';
import { joinUrlParts } from './joinUrlParts';

/** The configuration that the host hands over after a login, as every reader sees it. */
export interface AppFixedConfigSnapshot {
  rawData?: ConfigTree;
  /** A load is running while there is no configuration yet. */
  loading: boolean;
  /** The last load and its retries failed while there is none. */
  loadFailed: boolean;
  /** Raised by every successful load and every clear. */
  version: number;
  refresh(): Promise<void>;
  /** Loads unless that was tried already. */
  ensureLoaded(): Promise<void>;
  objectForNestedKeyPath(path: string): unknown;
  boolValueForNestedKeyPath(path: string, expected?: string): boolean;
}

let published: AppFixedConfigSnapshot | null = null;

export function getAppFixedConfigSnapshot(): AppFixedConfigSnapshot | null {
  return published;
}

export function setAppFixedConfigSnapshot(snapshot: AppFixedConfigSnapshot | null): void {
  published = snapshot;
}

/** For code outside screens. */
export const AppFixedConfigAccessor = {
  rawData(): ConfigTree | undefined {
    return published?.rawData;
  },

  objectForNestedKeyPath(path: string): unknown {
    return valueAtPath(published?.rawData, path);
  },

  boolValueForNestedKeyPath(path: string, expected?: string): boolean {
    return isSwitchedOn(valueAtPath(published?.rawData, path), expected);
  },

  numberValueForNestedKeyPath(path: string): number {
    const number = Number(valueAtPath(published?.rawData, path));
    return Number.isFinite(number) ? number : 0;
  },

  multiClient(): boolean {
    if (!published?.rawData) return true;
    return AppFixedConfigAccessor.boolValueForNestedKeyPath('config.multi_client', '1');
  },

  /** Where product pictures lie, with a slash at its end; empty while a part of the address is unknown. */
  productPicBaseUrl(): string {
    const text = (path: string) => {
      const value = valueAtPath(published?.rawData, path);
      return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
    };
    const folder = productPictureFolder(text);
    return folder && `${folder}/`;
  },
};

export function productPictureFolder(text: (path: string) => string): string {
  return uploadFolder(text, '1');
}

/**
 * Where the server keeps the pictures of one relation type: "1" products, "3" sales orders. `text` reads the
 * configuration; empty while a part of the address is unknown.
 */
export function uploadFolder(text: (path: string) => string, relationType: string): string {
  const parts = [
    text('login_data.visit_server_url') || text('constant.__APP_ROOT__'),
    text('constant.UPLOADS_PATH').replace(/^\.\/|^\/+|\/+$/g, ''),
    text('login_user.sys_path'),
    text(`config.upload_dir.${relationType}`),
  ];
  return parts.includes('') ? '' : joinUrlParts(parts);
}
