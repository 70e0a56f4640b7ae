import { type ReactNode, useEffect, useRef } from 'react';
import { currentPlaybackProvider } from '../../catalog/playback/current_playback.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { afterNextFrame } from '../../platform/frames/after_next_frame.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { isAnythingCurrent, leavePlayback } from './leave_playback.ts';

interface InAppPlayerShellProps {
  readonly request: PlaybackRequest;
  readonly children: ReactNode;
}

/** The back key takes the page away without asking the player: this cleans up after it. */
export function InAppPlayerShell({ request, children }: InAppPlayerShellProps) {
  const providers = useProviders();
  const latest = useRef(request);
  useEffect(() => {
    latest.current = request;
  });
  useEffect(
    () => () => {
      const own = latest.current;
      afterNextFrame(() => {
        const current = providers.read(currentPlaybackProvider);
        // Another playback may have begun on the way out.
        const isOwn = !current || current.url === own.url;
        if (isOwn && isAnythingCurrent(providers)) leavePlayback(providers);
      });
    },
    [providers],
  );
  return children;
}
