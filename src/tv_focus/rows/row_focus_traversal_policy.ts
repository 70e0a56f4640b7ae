import type { FocusNode } from '../regions/focus_node.ts';
import { axisOf, centerOf } from '../regions/geometry.ts';
import type { Direction } from '../regions/geometry.ts';

/** Closer than this, two cards lie above each other. */
const LEAST_DISTANCE = 0.5;

type RequestFocus = (node: FocusNode) => void;

/** Makes a row a single stop for Tab, which comes back to the card focused last. */
export class RowFocusTraversalPolicy {
  protected last: FocusNode | undefined;

  constructor(protected readonly requestFocus: RequestFocus = focusAndShow) {}

  remember(node: FocusNode): void {
    this.last = node;
  }

  enter(nodes: readonly FocusNode[]): void {
    const cards = this.cardsOf(nodes);
    const target = cards.find((node) => this.isRemembered(node)) ?? leftmost(cards) ?? nodes[0];
    if (target) this.requestFocus(target);
  }

  /** Moves within the row; false when the arrow leads nowhere in it. */
  move(from: FocusNode, direction: Direction, nodes: readonly FocusNode[]): boolean {
    if (axisOf(direction) === 'vertical') return false;
    const start = middleOf(from);
    const sign = direction === 'right' ? 1 : -1;
    const [nearest] = this.cardsOf(nodes)
      .map((node) => ({ node, distance: sign * (middleOf(node) - start) }))
      .filter(({ node, distance }) => node !== from && distance > LEAST_DISTANCE)
      .toSorted((a, b) => a.distance - b.distance);
    if (nearest) this.requestFocus(nearest.node);
    return nearest !== undefined;
  }

  /** The nodes that stand for a card of the row each. */
  protected cardsOf(nodes: readonly FocusNode[]): readonly FocusNode[] {
    return nodes;
  }

  protected isRemembered(node: FocusNode): boolean {
    return node === this.last;
  }
}

function focusAndShow(node: FocusNode): void {
  node.focus();
  node.show();
}

function leftmost(nodes: readonly FocusNode[]): FocusNode | undefined {
  return nodes.toSorted((a, b) => leftOf(a) - leftOf(b))[0];
}

function leftOf(node: FocusNode): number {
  return node.measure()?.left ?? Infinity;
}

function middleOf(node: FocusNode): number {
  const rectangle = node.measure();
  return rectangle ? centerOf(rectangle).x : NaN;
}
