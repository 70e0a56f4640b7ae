import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { findBrowser, findProgram } from './find_browser.mjs';
import { run, ToolError } from './run.mjs';

/**
 * What Orvy needs besides Node's packages. Of the Debian names the first that exists is taken.
 * @typedef {object} SystemNeed
 * @property {string} name
 * @property {() => boolean} isThere
 * @property {readonly string[]} debian
 * @property {Readonly<Record<string, string>>} elsewhere by the system's installing program
 * @property {string} onWindows
 */

/** @type {SystemNeed} */
export const libmpv = {
  name: 'libmpv',
  isThere: hasLibmpv,
  debian: ['libmpv2', 'libmpv1'],
  elsewhere: { dnf: 'mpv-libs', pacman: 'mpv', zypper: 'libmpv2', apk: 'mpv-libs', brew: 'mpv' },
  onWindows: `Please get the newest archive "mpv-dev-x86_64" (on ARM "mpv-dev-aarch64") from
  https://sourceforge.net/projects/mpv-player-windows/files/libmpv/
and put the libmpv-2.dll that is in it into a folder of PATH. After a change of PATH, open a new terminal.`,
};

/** @type {SystemNeed} */
export const browser = {
  name: 'Chrome, Chromium or Edge',
  isThere: () => findBrowser() !== undefined,
  debian: ['chromium', 'chromium-browser'],
  elsewhere: {
    dnf: 'chromium',
    pacman: 'chromium',
    zypper: 'chromium',
    apk: 'chromium',
    brew: '--cask google-chrome',
  },
  onWindows: 'Please install Chrome or Edge.',
};

/** @type {Readonly<Record<string, string>>} */
const INSTALL_COMMANDS = {
  dnf: 'sudo dnf install',
  pacman: 'sudo pacman -S',
  zypper: 'sudo zypper install',
  apk: 'sudo apk add',
  brew: 'brew install',
};

/**
 * Installs what is missing on Debian and its relatives, and says elsewhere what to install.
 * @param {readonly SystemNeed[]} needs
 */
export async function installSystemPackages(needs) {
  const missing = needs.filter((need) => !need.isThere());
  if (missing.length === 0) return;
  const names = missing.map((need) => need.name).join(' and ');
  if (!findProgram(['apt-get'])) {
    throw new ToolError(`Orvy needs ${names}.\n${installAdvice(missing)}`);
  }

  console.error(`Orvy needs ${names}.`);
  if (!missing.every((need) => need.debian.some(isKnown))) await runAsRoot(['apt-get', 'update']);
  await installDebianPackages(
    missing.map((need) => need.debian.find(isKnown) ?? need.debian[0] ?? ''),
  );
  const still = missing.filter((need) => !need.isThere());
  if (still.length > 0) {
    throw new ToolError(`${still.map((need) => need.name).join(' and ')} is still missing.`);
  }
}

/** @param {readonly string[]} packages */
export async function installDebianPackages(packages) {
  if (!findProgram(['apt-get'])) throw new ToolError(`Please install ${packages.join(' and ')}.`);
  console.error(`Installing the system packages ${packages.join(', ')} …`);
  const install = ['apt-get', 'install', '-y', ...packages];
  // Old package lists name files that are gone.
  const isDone =
    (await runAsRoot(install)) ||
    ((await runAsRoot(['apt-get', 'update'])) && (await runAsRoot(install)));
  if (!isDone) throw new ToolError(`Please run: sudo ${install.join(' ')}`);
}

/**
 * Nobody ends it in the middle: the system's packages would stay half installed.
 * @param {readonly string[]} command
 */
async function runAsRoot(command) {
  const quiet = ['env', 'DEBIAN_FRONTEND=noninteractive', ...command];
  if (process.getuid?.() === 0) return run('env', quiet.slice(1), { ending: 'left' });
  return findProgram(['sudo']) !== undefined && run('sudo', quiet, { ending: 'left' });
}

/** @param {string} name */
function isKnown(name) {
  const { stdout } = spawnSync('apt-cache', ['policy', name], { encoding: 'utf8' });
  return /Candidate: (?!\(none\))/.test(stdout);
}

/**
 * @param {readonly SystemNeed[]} missing
 * @param {NodeJS.Platform} [system]
 * @param {(program: string) => boolean} [isInstalled]
 */
export function installAdvice(
  missing,
  system = process.platform,
  isInstalled = (program) => findProgram([program]) !== undefined,
) {
  if (system === 'win32') return missing.map((need) => need.onWindows).join('\n');
  const program = Object.keys(INSTALL_COMMANDS).find(isInstalled);
  if (program) return commands(program);
  return system === 'darwin'
    ? `Please install Homebrew: https://brew.sh\n${commands('brew')}`
    : 'Please install them with the package program of your system.';

  /** @param {string} by */
  function commands(by) {
    return missing
      .map((need) => `Please run: ${INSTALL_COMMANDS[by]} ${need.elsewhere[by]}`)
      .join('\n');
  }
}

function hasLibmpv() {
  if (process.platform === 'win32') {
    return findProgram(['libmpv-2.dll', 'mpv-2.dll', 'mpv-1.dll']) !== undefined;
  }
  const folders =
    process.platform === 'darwin'
      ? ['/opt/homebrew/lib', '/usr/local/lib']
      : [...debianFolders(), '/usr/lib64', '/usr/lib', '/usr/local/lib', '/usr/local/lib64'];
  return folders.some((folder) => list(folder).some((name) => /^libmpv\.(so|.*dylib)/.test(name)));
}

/** Debian keeps libraries in a folder that is named after the kind of machine. */
function debianFolders() {
  return list('/usr/lib')
    .filter((name) => /-linux-gnu/.test(name))
    .map((name) => `/usr/lib/${name}`);
}

/** @param {string} folder */
function list(folder) {
  try {
    return readdirSync(folder);
  } catch {
    return [];
  }
}
