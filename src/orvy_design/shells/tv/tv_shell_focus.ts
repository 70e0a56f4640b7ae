import { afterNextFrame } from '../../../platform/frames/after_next_frame.ts';
import { focusedNode, focusNodeOf } from '../../../tv_focus/elements/element_focus_node.ts';
import type { FocusNode } from '../../../tv_focus/regions/focus_node.ts';
import { TvFocusRegistry } from '../../../tv_focus/regions/tv_focus_registry.ts';
import type { TvFocusScopeData } from '../../../tv_focus/regions/tv_focus_scope_data.ts';
import { revealInPage } from '../../../tv_focus/reveal/reveal.ts';
import { ArrowAccelerator } from './arrow_accelerator.ts';

const RECOVERY_MS = 120;
const SECOND_CHECK_MS = 250;
/** How long a new page may take until the focus has settled in it. */
const MAX_FRAMES = 12;
/** Before that its screen may still have to be loaded. */
const MAX_EMPTY_FRAMES = 300;

interface TvShellFocusOptions {
  readonly data: TvFocusScopeData;
  /** Whether nothing lies over the shell. */
  readonly isOnTop: () => boolean;
  readonly onRailFocus: (isInRail: boolean) => void;
}

/** Keeps the remote's focus on something sensible while the pages of the TV shell come and go. */
export class TvShellFocus {
  readonly registry = new TvFocusRegistry(focusedNode);
  private readonly accelerator = new ArrowAccelerator();
  private stopRestore = () => {};
  private stopCheck = () => {};
  private stopRailFocus = () => {};
  private stopRecovery: (() => void) | undefined;

  constructor(private readonly options: TvShellFocusOptions) {}

  start(): () => void {
    const listeners = new AbortController();
    const { signal } = listeners;
    document.addEventListener('focusin', this.follow, { signal });
    document.addEventListener('focusout', this.noticeLoss, { signal });
    document.addEventListener('keydown', this.accelerator.keyDown, { signal });
    document.addEventListener('keyup', this.accelerator.forget, { signal });
    return () => {
      listeners.abort();
      this.stopRestore();
      this.stopCheck();
      this.stopRailFocus();
      this.stopRecovery?.();
      this.stopRecovery = undefined;
    };
  }

  showLocation(path: string): void {
    const isFirst = this.registry.location === '';
    this.registry.setRoute(path);
    if (!isFirst) this.restoreSoon();
    this.checkSoon();
  }

  /** Leads the focus into the page, to where it was last time. */
  restoreSoon(): void {
    let framesLeft = MAX_FRAMES;
    let emptyFramesLeft = MAX_EMPTY_FRAMES;
    let inRail = this.focusedInRail();
    this.stopRestore();
    const waitForFrame = () => {
      this.stopRestore = afterNextFrame(() => {
        const isEmpty = this.options.data.registry?.bestNode('tv-page') === undefined;
        const before = inRail;
        inRail = this.focusedInRail();
        // Whoever moves on in the rail while the page still loads is left there.
        if (isEmpty && before && inRail && before !== inRail) return;
        if (isEmpty && emptyFramesLeft > 0) emptyFramesLeft--;
        else framesLeft--;
        const isSettled = this.registry.restoreFocusForRoute(this.options.data);
        if (!isSettled && framesLeft > 0) waitForFrame();
      });
    };
    waitForFrame();
  }

  private regionOf(target: EventTarget | null): string | undefined {
    if (!(target instanceof HTMLElement)) return undefined;
    return this.options.data.registry?.regionOf(focusNodeOf(target));
  }

  private focusedInRail(): FocusNode | undefined {
    const node = focusedNode();
    return node && this.regionOf(node.element) === 'tv-rail' ? node : undefined;
  }

  /** Makes sure that something has the focus. */
  private checkSoon(): void {
    this.stopCheck();
    this.stopCheck = afterNextFrame(() => {
      if (!this.restore()) this.stopCheck = after(SECOND_CHECK_MS, () => void this.restore());
    });
  }

  private restore(options?: { readonly force: boolean }): boolean {
    return this.registry.restoreFocus(this.options.data, options?.force);
  }

  private readonly follow = ({ target, relatedTarget }: FocusEvent): void => {
    if (!(target instanceof HTMLElement)) return;
    const region = this.regionOf(target);
    // Whoever leaves a page for the rail is not led back, whatever becomes of the page.
    if (region === 'tv-rail' && this.regionOf(relatedTarget) === 'tv-page') {
      this.stopRestore();
      this.stopCheck();
    }
    // A frame later: the focus itself is to be seen first.
    this.stopRailFocus();
    this.stopRailFocus = afterNextFrame(() => this.options.onRailFocus(region === 'tv-rail'));
    // What has a region shows itself.
    if (region === undefined) revealInPage(target);
    // The frame around a page is nothing to press.
    if (target.tabIndex < 0) this.recover();
  };

  private readonly noticeLoss = ({ relatedTarget }: FocusEvent): void => {
    if (!relatedTarget) this.recover();
  };

  private recover(): void {
    this.stopRecovery ??= afterNextFrame(() => {
      this.stopRecovery = after(RECOVERY_MS, () => {
        this.stopRecovery = undefined;
        if (this.options.isOnTop() && !focusedNode()) this.restore({ force: true });
      });
    });
  }
}

function after(delayMs: number, work: () => void): () => void {
  const timer = setTimeout(work, delayMs);
  return () => clearTimeout(timer);
}
