import type { ReactNode } from 'react';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { TvPageFocusable } from '../../tv_focus/tv_page_focusable.tsx';
import { radii } from '../theme/app_theme.ts';

interface PageButtonProps {
  readonly shape: 'pill' | 'card';
  readonly focusId: string;
  /** Where a remote control begins. */
  readonly isFirst: boolean;
  readonly onSelect: () => void;
  readonly children: ReactNode;
}

/** Something to press on a page of any surface, with finger, mouse, keyboard and remote. */
export function PageButton({ shape, focusId, isFirst, onSelect, children }: PageButtonProps) {
  const isTv = useIsTvLayout();
  return (
    <TvPageFocusable
      borderRadius={radii[shape]}
      label={focusId}
      autofocus={isTv && isFirst}
      priority={isFirst ? 1 : 0}
      onSelect={onSelect}
    >
      {children}
    </TvPageFocusable>
  );
}
