import { runTool } from './run.mjs';
import { startOrvy } from './start_orvy.mjs';

await runTool(() => startOrvy(process.argv.slice(2)));
