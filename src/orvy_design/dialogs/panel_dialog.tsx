import type { ReactNode } from 'react';
import { SurfacePanel } from '../panels/surface_panel.tsx';
import { radii } from '../theme/app_theme.ts';
import styles from './dialogs.module.css';

const FILL = '#090b11f1';

/** A dialog that is nothing but a panel around its content. */
export function PanelDialog({ children }: { children: ReactNode }) {
  return (
    <div role="dialog" aria-modal className={styles.panel}>
      <SurfacePanel padding={20} cornerRadius={radii.panel} fill={FILL}>
        {children}
      </SurfacePanel>
    </div>
  );
}
