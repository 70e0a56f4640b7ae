import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

/** The folders from the roof to the cellar. Those of one line don't know each other. */
const HOUSES = {
  src: [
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
  ],
  'src/screens': [
    ['details', 'onboarding', 'search', 'settings'],
    ['home', 'profiles'],
    ['live'],
    ['account', 'sources', 'titles'],
  ],
  'src/player': [
    ['launch'],
    ['page'],
    ['channels', 'layout', 'pickers'],
    ['layers'],
    ['controls', 'gestures'],
    ['keys', 'title'],
    ['scaffold'],
    ['engine'],
  ],
  'src/catalog': [
    ['episodes'],
    ['discovery'],
    ['own_titles', 'ranking'],
    ['playback', 'search'],
    ['candidates'],
    ['search_index', 'tmdb'],
  ],
  'src/live': [['picker'], ['views'], ['channels'], ['epg', 'groups', 'history'], ['catalog']],
};
/** Tests and workbench pages may reach for whatever they show. */
const FREE = /\.(test|workbench)\.tsx?$|\/(testing|workbench)\//;
const IMPORT = /(?:from|import)\s*\(?\s*'(\.{1,2}\/[^']+)'/g;

const top = dirname(dirname(fileURLToPath(import.meta.url)));
const rising = Object.entries(HOUSES).flatMap(([house, floors]) => risingIn(house, floors));
for (const line of rising) console.log(line);
process.exit(rising.length > 0 ? 1 : 0);

/**
 * @param {string} house
 * @param {readonly (readonly string[])[]} floors
 */
function risingIn(house, floors) {
  return readdirSync(join(top, house), { recursive: true, encoding: 'utf8' })
    .map((path) => path.replaceAll('\\', '/'))
    .filter((path) => /\/.*\.tsx?$/.test(path) && !FREE.test(`/${path}`))
    .flatMap((path) =>
      importsOf(house, path)
        .filter((target) => folderOf(target) !== folderOf(path))
        .filter((target) => floorOf(target) <= floorOf(path))
        .map(
          (target) =>
            `${house}/${path} imports ${house}/${target}, which doesn't lie below it: have it handed in from above, or move it down.`,
        ),
    );

  /** @param {string} path */
  function floorOf(path) {
    const floor = floors.findIndex((folders) => folders.includes(folderOf(path)));
    if (floor < 0) throw new Error(`${house}/${folderOf(path)} has no floor: add it here.`);
    return floor;
  }
}

/**
 * What a file imports from its own house.
 * @param {string} house
 * @param {string} path
 */
function importsOf(house, path) {
  return [...readFileSync(join(top, house, path), 'utf8').matchAll(IMPORT)]
    .map(([, target = '']) => join(dirname(path), target).replaceAll('\\', '/'))
    .filter((target) => !target.startsWith('..'));
}

/** @param {string} path */
function folderOf(path) {
  return path.split('/')[0] ?? '';
}
