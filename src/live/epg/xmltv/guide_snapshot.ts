import type { EpgProgramme } from '../epg_programme.ts';

/** What one reading of a guide found, besides its programmes: those are put aside while it arrives. */
export interface GuideSnapshot {
  readonly fetchedAt: Date;
  /** As the document has them: an id may come twice. */
  readonly channels: readonly GuideChannelEntry[];
  readonly programmeCount: number;
  /** Programmes left out because the guide was full. */
  readonly droppedCount: number;
}

export interface GuideChannelEntry {
  readonly channelId: string;
  readonly displayNames: readonly string[];
}

/** A programme on its way into the database. */
export interface GuideProgramme extends Omit<EpgProgramme, 'start' | 'end'> {
  readonly startMs: number;
  readonly endMs: number;
}
