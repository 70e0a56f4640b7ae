import { type Plugin, runnerImport } from 'vite';

const STYLES = '\0styles';

/** Code of the app's logic leads to views, whose styles nobody needs here. */
const withoutStyles: Plugin = {
  name: 'without-styles',
  enforce: 'pre',
  resolveId: (id) => (id.endsWith('.css') ? STYLES : undefined),
  load: (id) => (id === STYLES ? 'export default {};' : undefined),
};

/** Imports a module that uses the app's code, in a measurement. */
export async function importAppCode<Module>(path: string): Promise<Module> {
  const { module } = await runnerImport<Module>(path, { plugins: [withoutStyles] });
  return module;
}
