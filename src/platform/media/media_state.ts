export type TrackKind = 'video' | 'audio' | 'subtitle';

export interface MediaTrack {
  readonly id: string;
  readonly title?: string;
  readonly language?: string;
  readonly codec?: string;
  readonly channels?: number;
  /** Of a picture. */
  readonly pixels?: number;
  /** The file's own marks. */
  readonly isDefault?: boolean;
  /** Translates only what is foreign in the film; some whole subtitles are marked so, too. */
  readonly isForced?: boolean;
  /** Also tells what is seen, for the blind. */
  readonly isDescribed?: boolean;
  /** Subtitles are also loaded while they are hidden. */
  readonly isLoaded?: boolean;
  /** Heard or seen. */
  readonly isSelected: boolean;
}

export type MediaTracks = Readonly<Record<TrackKind, readonly MediaTrack[]>>;

export interface MediaVideo {
  /** As shown, with the shape of its pixels reckoned in. */
  readonly width: number;
  readonly height: number;
  /** Transfer function, like "bt.1886" or "pq". */
  readonly gamma?: string;
}

/** Where an opening stands. Times are milliseconds, 0 while unknown. */
export interface MediaState {
  /** Negative where a channel's clock has begun anew, and at the beginning of some films. */
  readonly position: number;
  readonly duration: number;
  /** Up to where the film is loaded. */
  readonly buffered: number;
  /** Neither paused nor at an end; it may still be waiting for data. */
  readonly playing: boolean;
  readonly buffering: boolean;
  /** That is for the place where it was sent, or for its first picture. */
  readonly seeking: boolean;
  readonly completed: boolean;
  /** It comes as a list of parts, each of them once. */
  readonly hasParts: boolean;
  readonly tracks: MediaTracks;
  readonly video: MediaVideo | undefined;
}

export const idleMedia: MediaState = {
  position: 0,
  duration: 0,
  buffered: 0,
  playing: false,
  buffering: false,
  seeking: false,
  completed: false,
  hasParts: false,
  tracks: { video: [], audio: [], subtitle: [] },
  video: undefined,
};
