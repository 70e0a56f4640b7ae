import { startOrvy } from './start_orvy.mjs';

await startOrvy(process.argv.slice(2), async () => {
  // The stand-in partners start as they are loaded, and say where they are.
  const { runnerImport } = await import('vite');
  /** @type {{ module: { startOptions: readonly string[] } }} */
  const { module } = await runnerImport('./test/world/main.ts');
  // People who try it may have sources and an account of their own.
  return ['--data', '.cache/demo', ...module.startOptions];
});
