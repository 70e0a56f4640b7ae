import { useState, type ReactNode } from 'react';
import { RowFocusTraversalPolicy } from '../../tv_focus/rows/row_focus_traversal_policy.ts';
import { RowTraversalGroup } from '../../tv_focus/rows/row_traversal_group.tsx';
import { requestFocusAndReveal } from './request_focus_and_reveal.ts';

interface RowFocusGroupProps {
  /** A row's usual one, when left out. */
  readonly policy?: RowFocusTraversalPolicy;
  readonly children: ReactNode;
}

/** Elements in a row, between which the arrow keys move. */
export function RowFocusGroup({ policy, children }: RowFocusGroupProps) {
  const [ownPolicy] = useState(() => new RowFocusTraversalPolicy(requestFocusAndReveal));
  return <RowTraversalGroup policy={policy ?? ownPolicy}>{children}</RowTraversalGroup>;
}
