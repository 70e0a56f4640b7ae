import type { KeyboardEvent, ReactNode } from 'react';
import { remoteKeyOf } from '../keys/remote_key.ts';

interface BackKeyScopeProps {
  /** Answers whether it went back; else the page around it is left. */
  readonly onBack: () => boolean;
  readonly children: ReactNode;
}

/** For a part of a page that the back key of a remote leaves by itself. */
export function BackKeyScope({ onBack, children }: BackKeyScopeProps) {
  const takeKey = (event: KeyboardEvent) => {
    const isBack = remoteKeyOf(event) === 'back' && !event.defaultPrevented;
    if (isBack && (event.repeat || onBack())) event.preventDefault();
  };
  return (
    <div style={{ display: 'contents' }} onKeyDown={takeKey}>
      {children}
    </div>
  );
}
