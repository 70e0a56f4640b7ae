import type { PlainData } from './plain_data.ts';

export interface MediaOpening {
  /** Chosen by the caller; every event names the opening that it belongs to. */
  readonly number: number;
  readonly url: string;
  readonly headers?: Readonly<Record<string, string>>;
  readonly startMs?: number;
  readonly paused?: boolean;
  /** Options of the engine for this opening only. */
  readonly options?: Readonly<Record<string, string>>;
  /** Once its tracks are known it waits for `chooseTracks`. */
  readonly choosesTracks?: boolean;
  /** A list that lies there names servers of one stream, not parts of a film: one that plays is enough. */
  readonly mayListServers?: boolean;
}

export type MediaFailureCode =
  /** The address could not be opened. */
  | 'OPEN_FAILED'
  /** It opened, but holds nothing that can be played. */
  | 'NO_MEDIA'
  /** The stream ended long before its time; what is loaded can still be played. */
  | 'BROKEN_OFF'
  /** The engine could not start, or its process ended; the next opening starts a new one. */
  | 'ENGINE_FAILED';

/** Why a film doesn't go on as it should. It hasn't failed, and a new opening may help. */
export type MediaHindrance =
  /** The server refused the place. The film gets there by reading all that lies in between. */
  | 'SEEK_REFUSED'
  /** It would play on at another place than it was sent to. */
  | 'PLACE_MISSED'
  /** It is kept there while it plays. */
  | 'DISK_FULL';

export interface MediaLogLine {
  readonly prefix: string;
  readonly level: 'fatal' | 'error' | 'warn';
  readonly text: string;
}

/** What an engine tells of an opening. */
export type MediaNews =
  | { readonly kind: 'property'; readonly name: string; readonly value: PlainData }
  /** With what is known before it plays. */
  | { readonly kind: 'loaded'; readonly properties: Readonly<Record<string, PlainData>> }
  | ({ readonly kind: 'log' } & MediaLogLine)
  | { readonly kind: 'hindered'; readonly hindrance: MediaHindrance }
  | { readonly kind: 'failed'; readonly code: MediaFailureCode; readonly reason: string };

export interface MediaEvent {
  readonly player: number;
  readonly opening: number;
  readonly news: MediaNews;
}

/**
 * Players of the media engine, each in a process of its own. `MediaEngine` (platform/media) gives
 * them their meaning; these calls only carry.
 */
export interface HostMedia {
  create(): Promise<number>;
  open(player: number, opening: MediaOpening): Promise<void>;
  /** Has an opening that waits for it play with these options. */
  chooseTracks(
    player: number,
    opening: number,
    options: Readonly<Record<string, string>>,
  ): Promise<void>;
  command(player: number, words: readonly string[]): Promise<void>;
  /** Holds for all later openings, also after the engine was lost. */
  setProperty(player: number, name: string, value: string): Promise<void>;
  /** None while the property has no value. */
  getProperty(player: number, name: string): Promise<string | undefined>;
  /** Where the pictures of this player can be fetched; `picture_stream.ts` says how. */
  pictures(player: number): Promise<string>;
  /** Whether one of them waits for data, or soon will. */
  lacksData(): Promise<boolean>;
  /** Ends an engine that no longer answers; the next call starts a new one. */
  restart(player: number): Promise<void>;
  /** Done when the player has let go of its stream. */
  dispose(player: number): Promise<void>;
}
