import { run } from './run.mjs';

// What the first can't repair doesn't keep the second from its work.
const isStyleGood = run(process.execPath, [
  'node_modules/oxlint/bin/oxlint',
  '--type-aware',
  '--fix',
  '.',
]);
const isFormatGood = run(process.execPath, ['node_modules/oxfmt/bin/oxfmt', '.']);
process.exit(isStyleGood && isFormatGood ? 0 : 1);
