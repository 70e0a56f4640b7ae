import { type ReactNode, useState } from 'react';
import { currentPlaybackProvider } from '../../catalog/playback/current_playback.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { InAppPlayerPage } from './in_app_player_page.tsx';
import { InAppPlayerShell } from './in_app_player_shell.tsx';
import { PlaybackUnavailablePage } from './playback_unavailable_page.tsx';

interface PlayerRouteProps {
  readonly request: PlaybackRequest | undefined;
  /** The player; our own within the page when left out. */
  readonly children?: (request: PlaybackRequest) => ReactNode;
}

/** Plays what it is given, else what is said to play now. */
export function PlayerRoute({ request, children = inAppPlayer }: PlayerRouteProps) {
  const current = useProvider(currentPlaybackProvider);
  // Leaving ends the current playback before it ends the page.
  const [played, setPlayed] = useState(request ?? current);
  if (!played && current) setPlayed(current);
  if (!played) return <PlaybackUnavailablePage />;
  return <InAppPlayerShell request={played}>{children(played)}</InAppPlayerShell>;
}

function inAppPlayer(request: PlaybackRequest): ReactNode {
  return <InAppPlayerPage request={request} />;
}
