import type { EpgProgramme } from './epg_programme.ts';

/** What a channel shows, and what comes after it: at least one of them. */
export interface EpgNowNext {
  readonly current?: EpgProgramme;
  readonly next?: EpgProgramme;
}
