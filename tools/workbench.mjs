import { startOrvy } from './start_orvy.mjs';
import { startWorld } from './start_world.mjs';

const options = ['--workbench', '--data', '.cache/workbench', ...process.argv.slice(2)];

// Its player has something to play.
await startOrvy(options, { prepare: startWorld });
