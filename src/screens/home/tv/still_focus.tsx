/*
 * Keeps the focused element at its height on the screen while the content around it changes. Its
 * top is measured just before React changes the DOM and again after, and the scroller follows by
 * the difference. A focus outside the scroller is left alone.
 */
import { Component, type ReactNode, type RefObject } from 'react';
import { followContent } from '../../../tv_focus/reveal/animate_scroll.ts';

export interface StillFocusProps {
  /** What scrolls the content. */
  readonly scroller: RefObject<HTMLElement | null>;
  readonly children: ReactNode;
}

/** Whatever comes or goes above the element with the focus, it stays where people look at it. */
export class StillFocus extends Component<StillFocusProps> {
  /**
   * Hooks have no counterpart to this step, hence a class.
   */
  override getSnapshotBeforeUpdate(): number | undefined {
    return this.topOfFocus();
  }

  override componentDidUpdate(_props: StillFocusProps, _state: object, before?: number): void {
    const after = this.topOfFocus();
    const scroller = this.props.scroller.current;
    if (before === undefined || after === undefined || before === after || !scroller) return;
    // An element pushed from 300 down to 340 makes the content follow by 40, which brings it back
    // to 300.
    followContent(scroller, after - before);
  }

  override render(): ReactNode {
    return this.props.children;
  }

  private topOfFocus(): number | undefined {
    const element = document.activeElement;
    const isInside = element && this.props.scroller.current?.contains(element);
    return isInside ? element.getBoundingClientRect().top : undefined;
  }
}
