import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from './build.mjs';
import { installPackages } from './install_packages.mjs';
import { ToolError } from './run.mjs';
import { browser, installSystemPackages, libmpv } from './system_packages.mjs';

const OLDEST_NODE = [20, 19];

/**
 * Makes sure that all is there to run Orvy from its sources; with everything in place it only looks.
 * @param {{ readonly needsBrowser: boolean, readonly folder?: string }} options of the build
 * @returns {Promise<string>} what tells this build from others
 */
export async function setUp({ needsBrowser, folder = 'dist' }) {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  const [oldestMajor = 0, oldestMinor = 0] = OLDEST_NODE;
  if (major < oldestMajor || (major === oldestMajor && minor < oldestMinor)) {
    throw new ToolError(`Orvy needs Node ${OLDEST_NODE.join('.')} or later.`);
  }
  process.chdir(dirname(dirname(fileURLToPath(import.meta.url))));
  await installSystemPackages(needsBrowser ? [libmpv, browser] : [libmpv]);
  await installPackages();
  return build(folder);
}
