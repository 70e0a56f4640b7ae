/** One programme of a guide. */
export interface EpgProgramme {
  /** The guide's own id of its channel. */
  readonly channelKey: string;
  readonly title: string;
  readonly description?: string;
  readonly genre?: string;
  readonly episode?: string;
  readonly rating?: string;
  readonly start: Date;
  readonly end: Date;
}
