/*
 * Is the program of one engine process: it answers the host's calls over the process channel with
 * a single MpvPlayer, and sends the player's news back. The host has to call start first, which
 * also builds the screen and, given keys, the picture server. The process ends when the channel
 * closes or an error goes uncaught.
 */
import { createBirpc } from 'birpc';
import { PageAccess } from '../server/page_access.ts';
import type { EngineCalls, EngineEvents } from './engine_calls.ts';
import { LackWatch } from './lack_watch.ts';
import { loadLibmpv } from './libmpv.ts';
import { MpvPlayer } from './mpv_player.ts';
import { PictureRenderer } from './pictures/picture_renderer.ts';
import { servePictures } from './pictures/picture_server.ts';
import { Screen } from './pictures/screen.ts';

let player: MpvPlayer | undefined;
let lackWatch: LackWatch | undefined;
let lastOpening = 0;

const calls: EngineCalls = {
  async start({ keys, temporaryFolder }) {
    const libmpv = loadLibmpv();
    const started = new MpvPlayer(libmpv, temporaryFolder, (opening, news) => {
      // The screen is declared further down, which works because libmpv's events arrive only in a
      // later turn of the event loop.
      screen.hear(opening, news);
      lastOpening = opening;
      void host.happened.asEvent(opening, news);
    });
    const renderer = new PictureRenderer(libmpv, started.core.handle);
    const screen = new Screen(renderer, started.core);
    player = started;
    return keys && servePictures(new PageAccess(keys), screen.show.bind(screen));
  },
  open(opening) {
    // A new watch for each opening, so nothing carries over from the last film.
    lackWatch = new LackWatch(running().core);
    return running().open(opening);
  },
  chooseTracks: (opening, options) => running().chooseTracks(opening, options),
  command: (words) => running().command(words),
  setProperty: (name, value) => running().core.setProperty(name, value),
  getProperty: (name) => running().core.getProperty(name),
  lacksData: async () => (await lackWatch?.lacksData()) ?? false,
};

const host = createBirpc<EngineEvents, EngineCalls>(calls, {
  post: (message) => void process.send?.(message),
  on: (listener) => process.on('message', listener),
  timeout: -1,
});

process.on('disconnect', end);
process.on('uncaughtException', (error) => {
  const news = {
    kind: 'log',
    prefix: 'engine',
    level: 'fatal',
    text: String(error.stack),
  } as const;
  // Waits for the host's answer, unlike other news, as the kill could otherwise overtake the
  // message.
  void host.happened(lastOpening, news).finally(end);
});

function running(): MpvPlayer {
  if (!player) throw new Error('The media engine has not started');
  return player;
}

function end(): void {
  // The threads of libmpv would hold up an orderly end.
  process.kill(process.pid, 'SIGKILL');
}
