import { readFileSync } from 'node:fs';
import { startOrvy } from './start_orvy.mjs';
import { startWorld } from './start_world.mjs';

// Fixed when the app is built, so it can't wait for the partners to say where they are.
process.env.ORVY_STREMIO_ACCOUNTS ??= 'http://127.0.0.1:47817';
process.env.ORVY_OTA_PUBLIC_KEYS ??= readUpdateKeys();

// People who try it may have sources and an account of their own.
await startOrvy(process.argv.slice(2), {
  prepare: async () => ['--data', '.cache/demo', ...(await startWorld())],
  // Built with other settings than the usual one, which stays as it is.
  folder: 'dist/demo',
});

/** Whose signature the stand-in backend puts on its updates. */
function readUpdateKeys() {
  const file = new URL('../test/world/backend/update_key.json', import.meta.url);
  const { id, jwk } = /** @type {{ id: string, jwk: { x: string } }} */ (
    JSON.parse(readFileSync(file, 'utf8'))
  );
  return JSON.stringify({ [id]: jwk.x });
}
