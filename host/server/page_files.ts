/*
 * Answers requests for the files of the built page from one folder, with type, length and caching
 * set by the name of the file; whatever can't be read there becomes a 404.
 */
import { readFile } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import { extname, join, normalize, sep } from 'node:path';

const ONE_YEAR_S = 31_536_000;

/**
 * Looked up by the exact extension, in lower case; others are sent as plain bytes.
 */
const TYPES: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json',
  '.wasm': 'application/wasm',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.avif': 'image/avif',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.woff': 'font/woff',
  '.ttf': 'font/ttf',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
};

/** The built page. Names of assets hold a hash, so that a browser asks for each only once. */
export async function answerPageFile(
  folder: string,
  path: string,
  response: ServerResponse,
): Promise<void> {
  const file = path === '/' ? '/index.html' : path;
  const content = await readPageFile(folder, file);
  // An empty file is still a Buffer, thus truthy, and is answered with 200 and length 0.
  if (!content) {
    response.writeHead(404, { 'content-type': 'text/plain' }).end('Not found');
    return;
  }
  response.writeHead(200, {
    'content-type': TYPES[extname(file)] ?? 'application/octet-stream',
    'content-length': content.length,
    'cache-control': file.startsWith('/assets/')
      ? `public, max-age=${ONE_YEAR_S}, immutable`
      : 'no-cache',
  });
  response.end(content);
}

async function readPageFile(folder: string, path: string): Promise<Buffer | undefined> {
  try {
    const file = normalize(join(folder, decodeURIComponent(path)));
    // Checked after decoding and normalizing: in /app/page, "/..%2fkey" becomes /app/key and is
    // refused. The separator at the end keeps out a neighbour such as /app/page2.
    return file.startsWith(normalize(folder + sep)) ? await readFile(file) : undefined;
  } catch {
    // Missing, a folder, or no valid name: there is no such page.
    return undefined;
  }
}
