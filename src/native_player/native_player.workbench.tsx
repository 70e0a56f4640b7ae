import { useEffect, useState } from 'react';
import type { PlaybackRequest } from '../catalog/playback/playback_request.ts';
import type { Host } from '../platform/host/host.ts';
import { MediaEngine } from '../platform/media/media_engine.ts';
import { VideoView } from '../platform/media/video_view.tsx';
import { useProviders } from '../platform/providers/react.tsx';
import { liveChannelRequest } from '../player/channels/live_channel_request.ts';
import { engineOptions } from '../player/engine/engine_options.ts';
import { PlayerBench } from '../player/workbench/player.workbench.tsx';
import { providersForPlayer } from '../player/workbench/stand_ins.ts';
import { channelsOfGroup, readStandInPanel } from '../workbench/stand_in_panel.ts';
import type { WorkbenchItem } from '../workbench/workbench_item.ts';
import { nativeRecoveryAtStartProvider } from './recovery/recover_native_playback.ts';
import { SurfacePlayerRoute } from './route/surface_player_route.tsx';
import { TvPlayerGate } from './tv_player/screen/tv_player_gate.tsx';
import { TvPlayerScreen } from './tv_player/screen/tv_player_screen.tsx';
import { tvPlayerProvider } from './tv_player/tv_player.ts';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Player: as a TV has it',
    surfaces: ['tv'],
    render: (bench) => (
      <PlayerBench {...bench} Route={SurfacePlayerRoute}>
        {(pages) => (
          <TvPlayerGate Screen={TvPlayerScreen}>
            <AppAround />
            {pages}
          </TvPlayerGate>
        )}
      </PlayerBench>
    ),
  },
  {
    name: 'Zapping with the engine alone',
    surfaces: ['tv'],
    render: ({ host }) => <EngineZapping host={host} />,
  },
];

/** What the app does at its start, and on the back key. */
function AppAround() {
  const providers = useProviders();
  useEffect(() => {
    const goBack = (event: KeyboardEvent): void => {
      // Other keys never reach goBack(). For Escape its answer decides who gets the key: false
      // lets the event go on to the page's own handlers.
      if (event.key !== 'Escape' || !providers.read(tvPlayerProvider).goBack()) return;
      event.stopImmediatePropagation();
    };
    // Capturing on the window comes before handlers further down the tree, so a key that was used
    // can be stopped before they see it. The removal needs the same capture flag, or the listener
    // would stay.
    window.addEventListener('keydown', goBack, { capture: true });
    // The value is ignored; the subscription itself is what is wanted, and it is held until
    // cleanup.
    const stop = providers.listen(nativeRecoveryAtStartProvider, () => undefined);
    return () => {
      window.removeEventListener('keydown', goBack, { capture: true });
      stop();
    };
  }, [providers]);
  return null;
}

/** Up and Down change between two channels of the panel, to see what the player costs. */
function EngineZapping({ host }: { host: Host }) {
  // Made by an initializer function, so that a new render, such as the one after a failure, keeps
  // this engine.
  const [engine] = useState(() => new MediaEngine(host));
  const [failure, setFailure] = useState('');
  useEffect(() => {
    // Kept as a promise, so the keys can be listened to at once; a press that comes before it
    // settles waits for it.
    const requests = findMusic(host);
    const zap = async ({ key }: KeyboardEvent): Promise<void> => {
      // ArrowUp takes the second request, any other key the first. Where the list is too short,
      // the press does nothing.
      const request = (await requests)[key === 'ArrowUp' ? 1 : 0];
      if (!request) return;
      const options = engineOptions(request, {
        useSoftware: false,
        restartAtLiveEdge: false,
      });
      await engine.open({ url: request.url.toString(), headers: request.headers, options });
    };
    const listener = (event: KeyboardEvent): void => void zap(event);
    window.addEventListener('keydown', listener);
    engine.listen('failure', ({ reason }) => setFailure(reason));
    return () => {
      window.removeEventListener('keydown', listener);
      void engine.dispose();
    };
  }, [engine, host]);
  return (
    <>
      {failure}
      <VideoView engine={engine} style={{ height: '100%' }} />
    </>
  );
}

async function findMusic(host: Host): Promise<readonly PlaybackRequest[]> {
  const providers = providersForPlayer(host, 'tv');
  // Awaited before the group is asked for, since that reads from the same providers.
  await readStandInPanel(providers);
  // The first one comes in parts.
  const [, ...channels] = await channelsOfGroup(providers, 'Music');
  // With the group's first channel left out, entry 0 is its second channel and entry 1 its third.
  return Promise.all(channels.map((channel) => liveChannelRequest(providers, channel)));
}
