/*
 * Plays a film or a channel straight through a MediaEngine. A button marks the launch and stores
 * the request; once there is a request, the buttons give way to the picture, which creates the
 * engine, opens the address and disposes of the engine when it goes.
 */
import { useEffect, useState } from 'react';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { FilledButton } from '../../orvy_design/controls/button.tsx';
import type { Host } from '../../platform/host/host.ts';
import { MediaEngine } from '../../platform/media/media_engine.ts';
import { VideoView } from '../../platform/media/video_view.tsx';
import { engineOptions } from '../engine/engine_options.ts';
import { channelRequest, filmRequest } from './bench_titles.ts';
import { markLaunch } from './stand_ins.ts';

/** The engine without the player, to see what the player costs. */
export function EngineAlone({ host }: { host: Host }) {
  const [request, setRequest] = useState<PlaybackRequest>();
  if (request) return <Picture host={host} request={request} />;
  const play = (chosen: PlaybackRequest): void => {
    // Marked before the state changes, so creating the engine and rendering the view fall after
    // the mark.
    markLaunch();
    setRequest(chosen);
  };
  return (
    <div style={{ display: 'grid', placeContent: 'center', gap: 12, height: '100%' }}>
      <FilledButton onPressed={() => play(filmRequest)}>A film</FilledButton>
      <FilledButton onPressed={() => play(channelRequest)}>A channel</FilledButton>
    </div>
  );
}

function Picture({ host, request }: { host: Host; request: PlaybackRequest }) {
  // The initializer runs once per mount; a bare `new` here would build another engine at each
  // render.
  const [engine] = useState(() => new MediaEngine(host));
  useEffect(() => {
    const options = engineOptions(request, {
      useSoftware: false,
      restartAtLiveEdge: false,
    });
    void engine.open({ url: request.url.toString(), headers: request.headers, options });
    // An effect may return only a function or nothing, so void drops the promises of both open and
    // dispose.
    return () => void engine.dispose();
  }, [engine, request]);
  return <VideoView engine={engine} style={{ height: '100%' }} />;
}
