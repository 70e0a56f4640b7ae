/** As long as a finger remembers its speed. */
const SPEED_OVER_MS = 100;

interface Point {
  readonly x: number;
  readonly y: number;
  readonly time: number;
}

type Place = Pick<PointerEvent, 'clientX' | 'clientY' | 'timeStamp'>;

/** The way of one finger, in logical pixels. */
export class Drag {
  private readonly start: Point;
  private points: readonly Point[];

  constructor(place: Place) {
    this.start = pointOf(place);
    this.points = [this.start];
  }

  move(place: Place): void {
    const point = pointOf(place);
    const recent = this.points.filter(({ time }) => point.time - time <= SPEED_OVER_MS);
    // A busy device tells of few places.
    this.points = [...(recent.length > 0 ? recent : this.points.slice(-1)), point];
  }

  get distance(): { readonly x: number; readonly y: number } {
    const { x, y } = this.points.at(-1) ?? this.start;
    return { x: x - this.start.x, y: y - this.start.y };
  }

  /** Downwards, in pixels a second, when the finger is lifted now. */
  verticalSpeed(now: number): number {
    const [first, last] = [this.points[0], this.points.at(-1)];
    if (!first || !last || now - last.time > SPEED_OVER_MS) return 0;
    const elapsed = last.time - first.time;
    return elapsed > 0 ? ((last.y - first.y) / elapsed) * 1000 : 0;
  }
}

function pointOf({ clientX: x, clientY: y, timeStamp: time }: Place): Point {
  return { x, y, time };
}
