interface Place {
  readonly position: number;
  /** When it was told. */
  readonly time: number;
}

/** How long people have watched one playback, whatever they skipped. All times are milliseconds. */
export class WatchedTime {
  private playback: string | undefined;
  private last: Place = { position: 0, time: 0 };
  private total = 0;

  /** What was watched of a playback once it has come from its start to a place. */
  follow(playback: string, start: number, place: Place): number {
    const isNew = playback !== this.playback;
    const passed = isNew ? Infinity : place.time - this.last.time;
    const moved = place.position - (isNew ? start : this.last.position);
    this.total = (isNew ? 0 : this.total) + Math.max(0, Math.min(moved, passed));
    this.playback = playback;
    this.last = place;
    return this.total;
  }
}
