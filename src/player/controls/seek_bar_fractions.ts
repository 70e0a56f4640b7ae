const THUMB_SIZE = 12;
const DRAGGED_THUMB_SIZE = 18;

interface SeekBarPlaces {
  readonly position: number;
  readonly duration: number;
  readonly buffered?: number;
  /** Where the finger is, as a share of the bar. */
  readonly dragValue?: number;
}

/** How a seek bar is filled, from 0 to 1, and how large its thumb is. */
export function seekBarFractions({ position, duration, buffered = 0, dragValue }: SeekBarPlaces) {
  return {
    played: dragValue ?? shareOf(position, duration),
    buffered: shareOf(buffered, duration),
    thumbSize: dragValue === undefined ? THUMB_SIZE : DRAGGED_THUMB_SIZE,
  };
}

/** Nothing while the length is unknown. */
function shareOf(time: number, duration: number): number {
  return duration < 1 ? 0 : Math.min(1, Math.max(0, time / duration));
}
