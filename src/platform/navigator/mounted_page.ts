import type { ReadableAnimation } from '../animation/animation.ts';
import { AnimationController } from '../animation/animation_controller.ts';
import { CoveringAnimation } from './covering_animation.ts';
import { kindOf, topState } from './entries.ts';
import type { Entry } from './entries.ts';
import { isOutOfReach } from './out_of_reach.ts';
import type { PageKind } from './page.ts';
import type { RouterState } from './route.ts';
import type { Router } from './router.ts';

let count = 0;

/** A page or layer on the screen: what the views inside it can ask and follow. */
export class MountedPage {
  /** Unlike the key never used again, not even when the same page comes back while this leaves. */
  readonly id = ++count;
  readonly kind: PageKind;
  readonly controller: AnimationController;
  /** That of the page over this one, unless this one stays still below it. */
  readonly covering = new CoveringAnimation();
  isLeaving = false;
  private element: HTMLElement | null = null;
  private focused: HTMLElement | undefined;
  private focusVisible = false;

  constructor(
    readonly router: Router,
    readonly shellKey: string | undefined,
    public entry: Entry,
    isShown: boolean,
  ) {
    this.kind = kindOf(entry);
    this.controller = new AnimationController(this.kind, isShown ? 1 : 0);
  }

  /** The page's own way in and out. */
  get animation(): ReadableAnimation {
    return this.controller;
  }

  /** For a shell that of the topmost page inside, for a layer that of the page below it. */
  get state(): RouterState {
    const stack = this.router.entriesOf(this.shellKey);
    // A page that is leaving keeps the state it had.
    const entry = stack?.find(({ key }) => key === this.entry.key) ?? this.entry;
    if (entry.type === 'page') return entry.state;
    return topState(entry.type === 'shell' ? entry.entries : (stack ?? [])) ?? this.router.state;
  }

  /** Whether nothing lies over it. */
  get isTop(): boolean {
    return !this.isLeaving && this.router.isTop(this.entry.key);
  }

  close(result?: unknown): void {
    this.router.close(this.entry.key, result);
  }

  readonly attach = (element: HTMLElement | null): void => {
    this.element = element;
    // Whoever still knows this page would keep all of its elements.
    if (!element) this.focused = undefined;
  };

  contains(element: Element | null): boolean {
    return this.element?.contains(element) === true;
  }

  /** An element that gets out of reach loses the focus for good. */
  rememberFocus(): void {
    const active = document.activeElement;
    const isInside = active instanceof HTMLElement && this.contains(active);
    this.focused = isInside ? active : undefined;
    // A key that leads back would light up what was tapped.
    this.focusVisible = isInside && active.matches(':focus-visible');
  }

  /** For the page that is on top now: unless something else has the focus, it goes on where it was here. */
  takeFocus(): void {
    const { focused, focusVisible } = this;
    // A card's small buttons show only while it has the focus. A mouse never gave it that.
    const around = focusVisible ? focused?.parentElement?.closest<HTMLElement>('[tabindex]') : null;
    for (const target of [focused, around, this.element]) {
      if (isFocusLost()) target?.focus({ preventScroll: true, focusVisible });
    }
    this.focused = undefined;
  }
}

function isFocusLost(): boolean {
  const active = document.activeElement;
  return !active || active === document.body || isOutOfReach(active);
}
