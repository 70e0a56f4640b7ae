import { fetchPackages } from './install_packages.mjs';
import { run, runTool } from './run.mjs';

await runTool(async () => {
  await fetchPackages();
  // What the first can't repair doesn't keep the second from its work.
  const lint = ['node_modules/oxlint/bin/oxlint', '--type-aware', '--fix', '.'];
  const isStyleGood = await run(process.execPath, lint);
  const isFormatGood = await run(process.execPath, ['node_modules/oxfmt/bin/oxfmt', '.']);
  process.exit(isStyleGood && isFormatGood ? 0 : 1);
});
