import { createHash } from 'node:crypto';

/** Below the ports that systems give to connections. */
const FIRST_PORT = 20_000;
const PORT_COUNT = 10_000;

/** Each data folder has its port: a browser finds what it compiled and stored by its address. */
export function usualPort(dataFolder: string): number {
  const hash = createHash('sha256').update(dataFolder).digest();
  return FIRST_PORT + (hash.readUInt32BE() % PORT_COUNT);
}
