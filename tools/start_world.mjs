/**
 * Starts the stand-in partners, which say where they are.
 * @returns {Promise<readonly string[]>} what Orvy must be told to use them
 */
export async function startWorld() {
  const { runnerImport } = await import('vite');
  /** @type {{ module: { startOptions: readonly string[] } }} */
  const { module } = await runnerImport('./test/world/main.ts');
  return module.startOptions;
}
