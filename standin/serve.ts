/*
 * Serves the browser app, library files and the business API from one HTTP server. Each request
 * goes to the business server first; what it doesn't take is matched by path against the page, the
 * two library folders and then the build or Metro. Any failure on the way is answered with 404.
 */
import { readFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import path from 'node:path';
import { createBusinessServer } from './server/businessServer';

const projectFolder = path.join(__dirname, '..');
const sqlFolder = path.join(projectFolder, 'node_modules/sql.js/dist');
const codesFolder = path.join(projectFolder, 'node_modules/zxing-wasm/dist/reader');

const contentTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.wasm': 'application/wasm',
  '.png': 'image/png',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
};

interface ServeSettings {
  port: number;
  large?: boolean;
  /** The folder of a finished web build; without one Metro builds what the page asks for. */
  build?: string;
}

/** The app in the browser, the phone's files and the business server, in one process on one port. */
export async function serve({ port, large, build }: ServeSettings) {
  const business = await createBusinessServer({ large });
  // Metro is loaded and started only without a finished build, so serving a build doesn't wait for
  // it.
  const bundler = build ? undefined : await startBundler();

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    // A true result means the business server has taken the request, and nothing else may write to
    // the response.
    if (business.handle(request, response)) return;
    // The request carries only a path, so the URL needs some base to be parsed; the host plays no
    // part.
    const { pathname } = new URL(request.url ?? '/', 'http://standin');
    // The cuts below match the length of their prefixes: "/standin/sql/a.wasm" without its first
    // 13 characters is "a.wasm".
    if (pathname === '/') await sendFile(response, path.join(__dirname, 'browser/index.html'));
    else if (pathname.startsWith('/standin/sql/'))
      await sendFile(response, inside(sqlFolder, pathname.slice(13)));
    else if (pathname.startsWith('/standin/codes/'))
      await sendFile(response, inside(codesFolder, pathname.slice(15)));
    else if (build) await sendFile(response, inside(build, pathname));
    else {
      // Metro reads the address from the request itself, so it is rewritten before the middleware
      // sees it.
      if (pathname === '/app.js') request.url = '/standin/browser/index.bundle?platform=web&dev=true';
      bundler?.(request, response, () => response.writeHead(404).end());
    }
  }

  const http = createServer((request, response) => {
    answer(request, response).catch(() => response.writeHead(404).end());
  });
  await new Promise<void>((resolve, reject) => {
    // A port that is already taken shows up as an error event, which rejects here instead of
    // leaving the caller waiting.
    http.once('error', reject);
    http.listen(port, resolve);
  });
  return { http, business };
}

async function startBundler() {
  const { createConnectMiddleware, loadConfig } = await import('metro');
  const config = await loadConfig({ cwd: projectFolder });
  const { middleware } = await createConnectMiddleware(config, { watch: true } as never);
  return middleware as unknown as (
    request: IncomingMessage,
    response: ServerResponse,
    next: () => void,
  ) => void;
}

/** Only files below the folder are served. */
function inside(folder: string, name: string): string {
  // The leading slash makes normalize drop any ".." at the start: "../a.js" becomes "/a.js" and
  // stays in the folder. Malformed percent codes throw, which ends in a 404.
  const file = path.join(folder, path.normalize(`/${decodeURIComponent(name)}`));
  if (!file.startsWith(folder)) throw new Error(`Outside of ${folder}`);
  return file;
}

async function sendFile(response: ServerResponse, file: string): Promise<void> {
  // Read in full before the header goes out, so that a missing file can still become a 404.
  const content = await readFile(file);
  response.writeHead(200, { 'Content-Type': contentTypes[path.extname(file)] ?? 'application/octet-stream' });
  response.end(content);
}
