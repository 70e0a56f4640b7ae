import type { ReactNode } from 'react';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { PlayerRoute } from '../../player/page/player_route.tsx';
import { NativePlayerPage } from './native_player_page.tsx';

export interface SurfacePlayerRouteProps {
  readonly request: PlaybackRequest | undefined;
  /** What is seen on a TV until a channel has its picture. */
  readonly liveBackdrop: ReactNode;
}

/** A TV hands its playbacks to a player outside of the app's pages. */
export function SurfacePlayerRoute({ request, liveBackdrop }: SurfacePlayerRouteProps) {
  const isTv = useProvider(appSurfaceProvider) === 'tv';
  if (!isTv) return <PlayerRoute request={request} />;
  return (
    <PlayerRoute request={request}>
      {(played) => <NativePlayerPage request={played} liveBackdrop={liveBackdrop} />}
    </PlayerRoute>
  );
}
