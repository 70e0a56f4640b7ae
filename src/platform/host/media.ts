import type { PlainData } from './plain_data.ts';

export type MediaValue = string | number | boolean | null;

export interface MediaOpening {
  readonly url: string;
  readonly headers?: Readonly<Record<string, string>>;
  readonly startMs?: number;
  readonly paused?: boolean;
  /** Options of the engine for this opening only. */
  readonly options?: Readonly<Record<string, string>>;
}

export interface MediaEvent {
  readonly player: number;
  /** Of the opening it belongs to, so that late ones can be told apart. */
  readonly opening: number;
  readonly name: string;
  readonly value: PlainData;
}

/**
 * Players of the media engine, each in a process of its own. `MediaEngine` (platform/media) gives
 * them their meaning; these calls only carry.
 */
export interface HostMedia {
  create(options?: Readonly<Record<string, string>>): Promise<number>;
  /** Answers the number of the opening. */
  open(player: number, opening: MediaOpening): Promise<number>;
  command(player: number, words: readonly string[]): Promise<void>;
  setProperty(player: number, name: string, value: MediaValue): Promise<void>;
  getProperty(player: number, name: string): Promise<MediaValue>;
  /** Where the frames of this player can be fetched. */
  frames(player: number): Promise<string>;
  dispose(player: number): Promise<void>;
}
