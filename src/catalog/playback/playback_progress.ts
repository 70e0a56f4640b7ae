/** What a player tells of a playback. Positions and durations are milliseconds. */
export interface PlaybackProgress {
  readonly position: number;
  readonly duration?: number;
  readonly completed: boolean;
  /** The viewer went back since the last report. */
  readonly rewound: boolean;
}
