import { afterNextFrame } from '../../../platform/frames/after_next_frame.ts';
import { focusedNode } from '../../../tv_focus/elements/element_focus_node.ts';
import { isDirection, remoteKeyOf, type RemoteKey } from '../../../tv_focus/keys/remote_key.ts';
import { moveFocus } from '../../../tv_focus/scope/move_focus.ts';

/** Longer pauses between two presses begin a new count. */
const MAX_PAUSE_MS = 220;
const FIRST_DOUBLE = 4;

/** For remotes that send a held arrow as ever new presses without a release: soon it counts twice. */
export class ArrowAccelerator {
  private lastKey: RemoteKey | undefined;
  private lastTime = -Infinity;
  private count = 0;

  readonly keyDown = (event: KeyboardEvent): void => {
    if (event.repeat) return;
    const key = remoteKeyOf(event);
    if (!key || !isDirection(key)) {
      this.forget();
      return;
    }
    const isNext = key === this.lastKey && event.timeStamp - this.lastTime <= MAX_PAUSE_MS;
    this.count = isNext ? this.count + 1 : 1;
    this.lastKey = key;
    this.lastTime = event.timeStamp;
    if (this.count < FIRST_DOUBLE || this.count % 2 !== 0) return;
    const before = focusedNode();
    afterNextFrame(() => {
      // The press itself may have found nothing, or belonged to a text.
      if (focusedNode() !== before) moveFocus(key);
    });
  };

  readonly forget = (): void => {
    this.lastKey = undefined;
    this.count = 0;
  };
}
