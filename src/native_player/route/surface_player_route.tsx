/*
 * Decides by the surface what draws a playback: on a TV the player route is given the native
 * player's page to render for its request, anywhere else it is left to its own view.
 */
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { PlayerRoute } from '../../player/page/player_route.tsx';
import { NativePlayerPage } from './native_player_page.tsx';

/** A TV hands its playbacks to a player outside of the app's pages. */
export function SurfacePlayerRoute({ request }: { request: PlaybackRequest | undefined }) {
  const isTv = useProvider(appSurfaceProvider) === 'tv';
  if (!isTv) return <PlayerRoute request={request} />;
  return (
    <PlayerRoute request={request}>{(played) => <NativePlayerPage request={played} />}</PlayerRoute>
  );
}
