import { runTool } from './run.mjs';
import { startOrvy } from './start_orvy.mjs';

await runTool(() =>
  startOrvy(['--workbench', '--data', '.cache/workbench', ...process.argv.slice(2)]),
);
