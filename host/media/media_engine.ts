import { createBirpc } from 'birpc';
import type { MediaNews } from '../../src/platform/host/media.ts';
import { PageAccess } from '../server/page_access.ts';
import type { EngineCalls, EngineEvents } from './engine_calls.ts';
import { loadLibmpv } from './libmpv.ts';
import { MpvPlayer } from './mpv_player.ts';
import { PictureRenderer } from './picture_renderer.ts';
import { portOf, servePictures } from './picture_server.ts';
import { Screen } from './screen.ts';

// libmpv's threads would hold up an orderly end.
const end = (): void => void process.kill(process.pid, 'SIGKILL');
process.on('disconnect', end);
process.on('uncaughtException', (error) => {
  host.happened
    .asEvent(player?.opening ?? 0, {
      kind: 'log',
      prefix: 'engine',
      level: 'fatal',
      text: String(error.stack),
    })
    .finally(end);
});

let player: MpvPlayer | undefined;

const calls: EngineCalls = {
  async start(keys) {
    const libmpv = loadLibmpv();
    const started = new MpvPlayer(libmpv, (opening, news) => {
      screen.hear(opening, news);
      tell(opening, news);
    });
    const screen = new Screen(new PictureRenderer(libmpv, started.core.handle), started.core);
    player = started;
    if (!keys) return undefined;
    return portOf(await servePictures(new PageAccess(keys), screen.show.bind(screen)));
  },
  open: (opening) => running().open(opening),
  command: (words) => running().core.command(words),
  setProperty: (name, value) => running().core.setProperty(name, value),
  getProperty: (name) => running().core.getProperty(name),
};

const host = createBirpc<EngineEvents, EngineCalls>(calls, {
  post: (message) => process.send?.(message),
  on: (listener) => process.on('message', listener),
  eventNames: ['happened'],
  timeout: -1,
});

function tell(opening: number, news: MediaNews): void {
  void host.happened(opening, news);
}

function running(): MpvPlayer {
  if (!player) throw new Error('The media engine has not started');
  return player;
}
