import type { Address } from '../../platform/address/address.ts';
import type { MediaKind } from '../../sources/offer/media_kind.ts';
import type { StreamProtocol } from '../../sources/offer/stream_protocol.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import type { ContentSnapshot } from '../../watch_state/content_snapshot.ts';

/** One of the episodes that follow in the same season of the same source. */
export interface PlaybackEpisodeEntry {
  /** Of the row in the search index; becomes the candidate id of the episode's request. */
  readonly id: string;
  readonly title: string;
  readonly mediaKind: MediaKind;
  readonly sourceId: string;
  readonly sourceName: string;
  /** An episode without one can't be played directly. */
  readonly url?: Address;
  readonly headers: Readonly<Record<string, string>>;
  readonly protocol: StreamProtocol;
  readonly seasonNumber?: number;
  readonly episodeNumber?: number;
  /** Only there in another language, or read where the others are heard. */
  readonly isOtherVersion?: boolean;
  readonly identity?: ContentIdentity;
  readonly mediaInfo?: ContentSnapshot;
}
