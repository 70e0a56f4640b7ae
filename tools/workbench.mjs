import { startOrvy } from './start_orvy.mjs';

await startOrvy(['--workbench', '--data', '.cache/workbench', ...process.argv.slice(2)]);
