import { ElementFocusNode } from '../elements/element_focus_node.ts';
import type { FocusNode } from '../regions/focus_node.ts';
import type { Direction } from '../regions/geometry.ts';
import { RowFocusTraversalPolicy } from './row_focus_traversal_policy.ts';

/** One of the two elements of an item: its card, or the button drawn above the card. */
export class TaggedFocusNode extends ElementFocusNode {
  constructor(
    label: string,
    readonly index: number,
    readonly isUpper: boolean,
  ) {
    super(label);
  }
}

/** For rows whose items hold a card and a button above it: up and down change between the two. */
export class PairedRowFocusTraversalPolicy extends RowFocusTraversalPolicy {
  override move(from: FocusNode, direction: Direction, nodes: readonly FocusNode[]): boolean {
    const isTowardsPartner =
      from instanceof TaggedFocusNode && direction === (from.isUpper ? 'down' : 'up');
    if (!isTowardsPartner) return super.move(from, direction, nodes);
    const partner = nodes.find(
      (node) =>
        node instanceof TaggedFocusNode &&
        node.index === from.index &&
        node.isUpper !== from.isUpper,
    );
    if (partner) this.requestFocus(partner);
    return partner !== undefined;
  }

  protected override cardsOf(nodes: readonly FocusNode[]): readonly FocusNode[] {
    return nodes.filter((node) => node instanceof TaggedFocusNode && !node.isUpper);
  }

  protected override isRemembered(node: FocusNode): boolean {
    return (
      node instanceof TaggedFocusNode &&
      this.last instanceof TaggedFocusNode &&
      node.index === this.last.index
    );
  }
}
