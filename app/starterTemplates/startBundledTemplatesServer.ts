import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, resolve, sep } from 'node:path';
import { mostConnections } from '../localNetwork/mostConnections';

const contentTypes: Record<string, string> = {
  // The playable games.
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
  '.svg': 'image/svg+xml',
  '.glb': 'model/gltf-binary',
  '.gltf': 'model/gltf+json',
  '.wav': 'audio/wav',
  '.ogg': 'audio/ogg',
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.aac': 'audio/aac',
  '.mp4': 'video/mp4',
  '.webm': 'video/webm',
  '.ttf': 'font/ttf',
  '.otf': 'font/otf',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.txt': 'text/plain; charset=utf-8',
  '.md': 'text/plain; charset=utf-8',
  '.fnt': 'text/plain; charset=utf-8',
  '.atlas': 'text/plain; charset=utf-8',
  '.xml': 'application/xml',
};

type Log = (...parts: unknown[]) => void;
let started: Promise<string | null> | undefined;

/**
 * Serves the starter templates on the loopback address, so that a project made from one can fetch its resources over
 * HTTP, and the templates can be played in a browser. Returns the base URL, or null. There is one server for the whole
 * process.
 */
export function startBundledTemplatesServer(templatesFolderPath: string, log: Log): Promise<string | null> {
  started ??= serveTemplates(resolve(templatesFolderPath), log);
  return started;
}

async function serveTemplates(folder: string, log: Log): Promise<string | null> {
  if (!existsSync(folder)) {
    log(`Bundled templates folder not found: ${folder}`);
    return null;
  }
  return new Promise((resolve) => {
    const server = createServer(answerFrom(folder));
    server.maxConnections = mostConnections;
    server.on('error', (error) => {
      log('Bundled templates server error:', error);
      resolve(null);
    });
    server.listen(0, '127.0.0.1', () => {
      const baseUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;
      log(`Bundled templates served on ${baseUrl}`);
      resolve(baseUrl);
    });
  });
}

const answerFrom =
  (folder: string): RequestListener =>
  async (request, response) => {
    const refuse = (status: number) => response.writeHead(status).end();
    if (request.method !== 'GET' && request.method !== 'HEAD') return refuse(405);

    const path = readPath(request.url ?? '');
    if (path === null) return refuse(400);
    const file = resolve(folder, `.${path}`);
    if (file.includes('\0') || !file.startsWith(folder + sep)) return refuse(403);

    const content = await readFile(file).catch(() => null);
    if (!content) return refuse(404);
    response.writeHead(200, {
      'Content-Type': contentTypes[extname(file).toLowerCase()] ?? 'application/octet-stream',
      'Content-Length': content.length,
      'Cache-Control': 'no-cache',
      // The editor's page has another origin.
      'Access-Control-Allow-Origin': '*',
    });
    response.end(request.method === 'HEAD' ? undefined : content);
  };

/** The decoded path, or null. A URL parser would resolve ".." here, and hide that it leaves the folder. */
function readPath(address: string): string | null {
  try {
    const path = decodeURIComponent(address.replace(/[?#].*$/s, ''));
    return path.startsWith('/') ? path : null;
  } catch {
    return null;
  }
}
