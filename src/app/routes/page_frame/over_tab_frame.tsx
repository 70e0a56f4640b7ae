import type { ReactNode } from 'react';
import { BackNavigationScope } from '../../../orvy_design/shells/desktop/back_navigation_scope.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import styles from './page_frame.module.css';

/** A title's page on a desktop: it lies over the tab it came from, and leads back there. */
export function OverTabFrame({ children }: { children: ReactNode }) {
  const router = useRouter();
  return (
    <BackNavigationScope onBack={() => router.pop() || router.go('/home')}>
      <div className={styles.details}>{children}</div>
    </BackNavigationScope>
  );
}
