/*
 * Gives tests a screen of focus nodes without any DOM. A `TestScreen` makes its nodes in `add` and
 * hands itself to each, and the nodes write back to it: `focus` sets what is focused, `measure`
 * notes who was laid out. Scrollables are known by name only, and their boxes are looked up at the
 * moment of measuring.
 */
import type { FocusNode, Scrollable } from '../regions/focus_node.ts';
import type { Axis, Rectangle } from '../regions/geometry.ts';

type Box = readonly [left: number, top: number, width: number, height: number];

/** A screen of plain rectangles, and what has the focus on it. */
export class TestScreen {
  focused: TestNode | undefined;
  readonly nodes: TestNode[] = [];
  /** Those that had to be laid out. */
  readonly measured = new Set<string>();
  /** Where the scrollables are that don't fill the screen. */
  readonly scrollables = new Map<string, Box>();

  add(label: string, box: Box, rows: Partial<Record<Axis, string>> = {}): TestNode {
    const node = new TestNode(this, label, box, rows);
    this.nodes.push(node);
    return node;
  }
}

export class TestNode implements FocusNode {
  canTakeFocus = true;
  isCovered = false;

  constructor(
    private readonly screen: TestScreen,
    readonly label: string,
    private readonly box: Box,
    /** The scrollables around it, by name. */
    private readonly scrollables: Partial<Record<Axis, string>>,
  ) {}

  get isUsable(): boolean {
    return this.canTakeFocus && !this.isCovered;
  }

  /**
   * Leaves a trace in `measured`, so that a test can tell which nodes were laid out at all.
   */
  measure() {
    this.screen.measured.add(this.label);
    return rectangleOf(this.box);
  }

  measureRow(): Rectangle | undefined {
    const row = this.screen.scrollables.get(this.scrollables.horizontal ?? '');
    return row && rectangleOf(row);
  }

  scrollableAround(axis: Axis): Scrollable | undefined {
    const name = this.scrollables[axis];
    if (name === undefined) return undefined;
    // Two nodes share a scrollable when they give the same name for the same axis; their boxes
    // play no part. A name that isn't listed in `scrollables` measures as the whole screen, 960 by
    // 540.
    return {
      contains: (node) => node instanceof TestNode && node.scrollables[axis] === name,
      measure: () => rectangleOf(this.screen.scrollables.get(name) ?? [0, 0, 960, 540]),
    };
  }

  all(): readonly TestNode[] {
    return this.screen.nodes;
  }

  focus(): void {
    this.screen.focused = this;
  }

  show(): void {}
}

/**
 * A box of [10, 20, 100, 50] has its right edge at 110 and its lower one at 70.
 */
function rectangleOf([left, top, width, height]: Box): Rectangle {
  return { left, top, right: left + width, bottom: top + height };
}
