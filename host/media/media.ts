/*
 * Gives players their numbers and passes calls on to the engine process behind a number, while
 * news from the engines goes out as "media" events with player and opening. The map alone says
 * which players exist: create fills it, dispose and close empty it.
 */
import { tmpdir } from 'node:os';
import { HostError } from '../../src/platform/host/errors.ts';
import type { HostMedia } from '../../src/platform/host/media.ts';
import type { HostEventHub } from '../host_event_hub.ts';
import type { PageAccess } from '../server/page_access.ts';
import type { Running } from '../service.ts';
import { EngineProcess } from './engine_process.ts';

/** Players of libmpv, each in a process of its own: a crash ends one playback and nothing else. */
export async function createMedia(
  events: HostEventHub,
  access?: PageAccess,
  temporaryFolder = tmpdir(),
): Promise<Running<HostMedia>> {
  const players = new Map<number, EngineProcess>();
  let lastPlayer = 0;
  let hasEnded = false;

  const find = (player: number): EngineProcess => {
    const found = players.get(player);
    // Thrown inside async methods, so callers get a rejected promise.
    if (!found) throw new HostError('MEDIA_FAILED', '[Player] has been disposed');
    return found;
  };

  return {
    async create() {
      if (hasEnded) throw new HostError('HOST_LOST', 'The host has ended');
      // A number is never used again, so a late call can't reach another player.
      const player = ++lastPlayer;
      const engine = new EngineProcess({ keys: access?.keys, temporaryFolder }, (opening, news) =>
        events.emit('media', { player, opening, news }),
      );
      // Entered before it runs, so that close also ends an engine that is still starting.
      players.set(player, engine);
      try {
        await engine.run();
      } catch (error) {
        players.delete(player);
        throw error;
      }
      return player;
    },
    open: async (player, opening) => find(player).open(opening),
    chooseTracks: async (player, opening, options) => find(player).chooseTracks(opening, options),
    command: async (player, words) => find(player).command(words),
    setProperty: async (player, name, value) => find(player).setProperty(name, value),
    getProperty: async (player, name) => find(player).getProperty(name),
    pictures: async (player) => find(player).pictures(),
    async lacksData() {
      // All are asked at once; without players the answer is false.
      const answers = [...players.values()].map((engine) => engine.lacksData());
      return (await Promise.all(answers)).includes(true);
    },
    restart: async (player) => find(player).restart(),
    async dispose(player) {
      const engine = players.get(player);
      // Removed before the wait, so later calls fail and a second dispose does nothing.
      players.delete(player);
      await engine?.end();
    },
    async close() {
      // Set first, or create could add an engine after the list was taken.
      hasEnded = true;
      const engines = [...players.values()];
      players.clear();
      await Promise.all(engines.map((engine) => engine.end()));
    },
  };
}
