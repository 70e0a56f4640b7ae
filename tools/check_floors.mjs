import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

/** The folders of `src/` from the roof to the cellar. Those of one line don't know each other. */
const FLOORS = [
  ['app'],
  ['screens'],
  ['updates'],
  ['native_player'],
  ['player'],
  ['account'],
  ['indexing'],
  ['catalog', 'live'],
  ['watch_state'],
  ['sources'],
  ['titles'],
  ['orvy_design'],
  ['tv_focus'],
  ['core'],
  ['platform'],
];
/** Tests and workbench pages may reach for whatever they show. */
const FREE = /\.(test|workbench)\.tsx?$|\/(testing|workbench)\//;
const IMPORT = /(?:from|import)\s*\(?\s*'(\.{1,2}\/[^']+)'/g;

const source = join(dirname(dirname(fileURLToPath(import.meta.url))), 'src');
const rising = readdirSync(source, { recursive: true, encoding: 'utf8' })
  .map((path) => path.replaceAll('\\', '/'))
  .filter((path) => /\/.*\.tsx?$/.test(path) && !FREE.test(`/${path}`))
  .flatMap(risingImports);

for (const line of rising) console.log(line);
process.exit(rising.length > 0 ? 1 : 0);

/** @param {string} path */
function risingImports(path) {
  const floor = floorOf(path);
  return [...readFileSync(join(source, path), 'utf8').matchAll(IMPORT)]
    .map(([, target = '']) => join(dirname(path), target).replaceAll('\\', '/'))
    .filter((target) => folderOf(target) !== folderOf(path) && floorOf(target) <= floor)
    .map(
      (target) =>
        `src/${path} imports src/${target}, which doesn't lie below it: have it handed in from above, or move it down.`,
    );
}

/** @param {string} path */
function folderOf(path) {
  return path.split('/')[0] ?? '';
}

/** @param {string} path */
function floorOf(path) {
  const floor = FLOORS.findIndex((folders) => folders.includes(folderOf(path)));
  if (floor < 0)
    throw new Error(`src/${folderOf(path)} has no floor: add it to ${import.meta.url}`);
  return floor;
}
