import { startOrvy } from './start_orvy.mjs';
import { startWorld } from './start_world.mjs';

// Fixed when the app is built, so it can't wait for the partners to say where they are.
process.env.ORVY_STREMIO_ACCOUNTS ??= 'http://127.0.0.1:47817';

// People who try it may have sources and an account of their own.
await startOrvy(process.argv.slice(2), async () => [
  '--data',
  '.cache/demo',
  ...(await startWorld()),
]);
