import { provider } from '../../platform/providers/providers.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';

interface ScrobbledPause {
  readonly identity: ContentIdentity;
  readonly percent: number;
}

/** Tells the viewer's watch history where a title was paused; handed in from the account. */
export const scrobblePauseProvider = provider<(pause: ScrobbledPause) => Promise<void>>(
  () => async () => undefined,
);
