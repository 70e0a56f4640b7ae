import { startOrvy } from './start_orvy.mjs';
import { startWorld } from './start_world.mjs';

// People who try it may have sources and an account of their own.
await startOrvy(process.argv.slice(2), async () => [
  '--data',
  '.cache/demo',
  ...(await startWorld()),
]);
