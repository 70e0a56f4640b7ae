import type { ReactNode } from 'react';
import { useMobileShell } from '../../../orvy_design/shells/mobile_shell_scope.ts';
import styles from './page_frame.module.css';

/** Fills the strip behind the phone's bar, where a pushed page has ended and the one below would show. */
export function PageInsetPaint({ children }: { children: ReactNode }) {
  const height = useMobileShell()?.bottomInset ?? 0;
  return (
    <div className={styles.frame}>
      <div className={styles.strip} style={{ height }} />
      {children}
    </div>
  );
}
