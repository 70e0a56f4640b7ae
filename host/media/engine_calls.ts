import type { MediaNews, MediaOpening } from '../../src/platform/host/media.ts';
import type { PageAccessKeys } from '../server/page_access.ts';

export interface EngineSetup {
  readonly keys?: PageAccessKeys;
  /** For films that are kept on disk while they play. */
  readonly temporaryFolder: string;
}

/** What the host asks of the process of an engine. */
export interface EngineCalls {
  /** Answers the port of the pictures; there is none without a page that may see them. */
  start(setup: EngineSetup): Promise<number | undefined>;
  open(opening: MediaOpening): Promise<void>;
  chooseTracks(opening: number, options: Readonly<Record<string, string>>): Promise<void>;
  command(words: readonly string[]): Promise<void>;
  setProperty(name: string, value: string): Promise<void>;
  getProperty(name: string): Promise<string | undefined>;
  lacksData(): Promise<boolean>;
}

/** What the engine tells unasked. */
export interface EngineEvents {
  happened(opening: number, news: MediaNews): void;
}
