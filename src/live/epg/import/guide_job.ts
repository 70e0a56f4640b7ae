/** What both ways of reading a guide are told. */
export interface GuideJobRequest {
  readonly guideId: string;
  readonly address: string;
  readonly databasePath: string;
  /** Programmes around this time are kept, and it is the time of the stored data. */
  readonly fetchedAtMs: number;
}

export interface GuideJobResult {
  /** Programmes left out because the guide was full. */
  readonly droppedCount: number;
}

export interface GuideProgress {
  readonly receivedBytes: number;
  /** Absent when the server doesn't tell. */
  readonly totalBytes?: number;
  readonly programmeCount: number;
}
