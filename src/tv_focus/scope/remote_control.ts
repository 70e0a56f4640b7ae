import { focusedNode } from '../elements/element_focus_node.ts';
import { isDirection, remoteKeyOf } from '../keys/remote_key.ts';
import type { RemoteKey } from '../keys/remote_key.ts';
import { enterStop, findStop } from '../rows/focus_stops.ts';
import { KEEPS_FOCUS } from './keeps_focus.ts';
import { moveFocus } from './move_focus.ts';

interface RemoteControlActions {
  /** None leaves the back keys to others. */
  back(): (() => void) | undefined;
  restoreLostFocus(): void;
}

/** Acts on the keys of the remote that no focused element took. */
export class RemoteControl {
  /** The back key that is still held down after it was acted on. */
  private heldBackKey: string | undefined;

  constructor(private readonly actions: RemoteControlActions) {}

  readonly keyDown = (event: KeyboardEvent): void => {
    if (event.defaultPrevented || event.isComposing) return;
    const key = remoteKeyOf(event);
    if (key && this.handle(key, event)) event.preventDefault();
  };

  readonly keyUp = (event: KeyboardEvent): void => {
    if (event.key !== this.heldBackKey) return;
    this.heldBackKey = undefined;
    event.preventDefault();
  };

  /** For when keys may have been let go without our hearing of it. */
  forgetKeys(): void {
    this.heldBackKey = undefined;
  }

  private handle(key: RemoteKey, event: KeyboardEvent): boolean {
    if (key === 'menu') return true;
    if (key === 'back') return this.goBack(event);
    const focused = focusedNode();
    if (!focused) {
      this.actions.restoreLostFocus();
      return true;
    }
    // A held key must not press a button again and again.
    if (key === 'select') return event.repeat ? !isField(event.target) : !actsItself(event.target);
    if (focused.element?.hasAttribute(KEEPS_FOCUS)) return true;
    if (isDirection(key)) {
      // Sideways belongs to the text cursor.
      if ((key === 'left' || key === 'right') && isField(event.target)) return false;
      moveFocus(key, event.repeat);
      return true;
    }
    const stop = findStop(key === 'next' ? 1 : -1);
    if (stop) enterStop(stop);
    return true;
  }

  private goBack(event: KeyboardEvent): boolean {
    if (event.repeat) return event.key === this.heldBackKey;
    const back = this.actions.back();
    this.heldBackKey = back && event.key;
    back?.();
    return back !== undefined;
  }
}

function isField(target: EventTarget | null): boolean {
  return matches(
    target,
    'textarea, [contenteditable], input:not([type="checkbox"], [type="radio"])',
  );
}

function actsItself(target: EventTarget | null): boolean {
  return matches(target, 'a, button, input, select, textarea, [contenteditable]');
}

function matches(target: EventTarget | null, selector: string): boolean {
  return target instanceof Element && target.matches(selector);
}
