/*
 * Resolves the next episode within the last four minutes of the present one and keeps it for
 * take(). lookAhead() stores the promise of one search, and begin() ties it to the episode by its
 * key; take() uses that promise once or resolves afresh.
 */
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { storageKey } from '../../watch_state/content_identity.ts';

const AHEAD_MS = 240_000;

type Found = Promise<PlaybackRequest | undefined>;

/** Looks for the next episode shortly before it is needed: once for each. */
export class NextEpisodeAhead {
  private key: string | undefined;
  private found: Found | undefined;

  constructor(
    private readonly resolve: (request: PlaybackRequest) => Found,
    private readonly onFound: (next: PlaybackRequest, present: PlaybackRequest) => void,
  ) {}

  lookAhead(request: PlaybackRequest, position: number, duration = 0): void {
    if (duration <= 0 || request.identity?.mediaType !== 'episode') return;
    // With a duration of 3,000,000 the search starts at position 2,760,000; begin() is asked last,
    // so earlier calls leave the key alone.
    if (duration - position > AHEAD_MS || !this.begin(request)) return;
    // A failed search ends as undefined, so take() tries again.
    this.found = this.look(request).catch(() => undefined);
  }

  /** What was found ahead is good for one use. */
  async take(request: PlaybackRequest): Found {
    const isAhead = !this.begin(request);
    const { found } = this;
    this.found = undefined;
    return (isAhead ? await found : undefined) ?? this.resolve(request);
  }

  private async look(request: PlaybackRequest): Found {
    const next = await this.resolve(request);
    if (next) this.onFound(next, request);
    return next;
  }

  private begin({ identity }: PlaybackRequest): boolean {
    const key = identity && storageKey(identity);
    const isNew = key !== this.key;
    this.key = key;
    return isNew;
  }
}
