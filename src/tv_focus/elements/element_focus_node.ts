import { isOutOfReach } from '../../platform/navigator/out_of_reach.ts';
import type { FocusNode, Scrollable } from '../regions/focus_node.ts';
import type { Axis, Rectangle } from '../regions/geometry.ts';
import { findScrollable } from './find_scrollable.ts';

const FOCUSABLE = 'a[href], button, input, select, textarea, [tabindex]';

/** Names a row of cards. Whatever becomes of a card, the focus stays in its row. */
export const FOCUS_ROW = 'data-focus-row';

const nodes = new WeakMap<Element, ElementFocusNode>();

/** Stands for an element of the page, also while a view has yet to show it. */
export class ElementFocusNode implements FocusNode {
  private current: HTMLElement | null = null;

  constructor(readonly label?: string) {}

  get element(): HTMLElement | null {
    return this.current;
  }

  get hasFocus(): boolean {
    return this.current !== null && document.activeElement === this.current;
  }

  get row(): string | undefined {
    return this.rowElement?.getAttribute(FOCUS_ROW) ?? undefined;
  }

  get canTakeFocus(): boolean {
    return this.current !== null && this.current.isConnected && this.current.tabIndex >= 0;
  }

  get isUsable(): boolean {
    return (
      this.canTakeFocus &&
      !this.isOutOfReach &&
      !this.current?.matches(':disabled') &&
      this.current?.checkVisibility({ visibilityProperty: true }) === true
    );
  }

  /** For the `ref` of the element. */
  readonly attach = (element: HTMLElement | null): void => {
    this.current = element;
    if (element) nodes.set(element, this);
  };

  measure(): Rectangle | undefined {
    const rectangle = this.current?.getBoundingClientRect();
    return rectangle && rectangle.width > 0 ? rectangle : undefined;
  }

  measureRow(): Rectangle | undefined {
    return this.rowElement?.getBoundingClientRect();
  }

  scrollableAround(axis: Axis): Scrollable | undefined {
    // To ask what lies between them for its style would lay out the row.
    const row = axis === 'horizontal' ? this.rowElement : undefined;
    const scrollable = row ?? (this.current && findScrollable(this.current, axis));
    if (!scrollable) return undefined;
    return {
      contains: (node) => node instanceof ElementFocusNode && scrollable.contains(node.element),
      measure: () => scrollable.getBoundingClientRect(),
    };
  }

  all(): readonly ElementFocusNode[] {
    return allNodes();
  }

  focus(): void {
    if (!this.isOutOfReach) this.current?.focus({ preventScroll: true });
  }

  show(): void {
    this.current?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }

  private get isOutOfReach(): boolean {
    return this.current !== null && isOutOfReach(this.current);
  }

  private get rowElement(): Element | null | undefined {
    return this.current?.closest(`[${FOCUS_ROW}]`);
  }
}

/** The node of any element, also of one that was made without. */
export function focusNodeOf(element: HTMLElement): ElementFocusNode {
  const known = nodes.get(element);
  if (known) return known;
  const node = new ElementFocusNode();
  node.attach(element);
  return node;
}

/** What has the focus; nothing while it rests on the page itself or on a mere frame. */
export function focusedNode(): ElementFocusNode | undefined {
  const element = document.activeElement;
  if (!(element instanceof HTMLElement) || element === document.body) return undefined;
  const node = focusNodeOf(element);
  return node.isUsable ? node : undefined;
}

/** Everything that can have the focus right now, in reading order. */
export function usableNodes(): readonly ElementFocusNode[] {
  return allNodes().filter((node) => node.isUsable);
}

function allNodes(): readonly ElementFocusNode[] {
  return Array.from(document.querySelectorAll<HTMLElement>(FOCUSABLE), focusNodeOf);
}
