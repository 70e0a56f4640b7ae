import type { ReactNode } from 'react';
import { SurfacePanel } from '../panels/surface_panel.tsx';
import { radii } from '../theme/app_theme.ts';
import styles from './dialogs.module.css';

const FILL = '#090b11f1';

interface PanelDialogProps {
  /** What screen readers call it. */
  readonly title: string;
  readonly children: ReactNode;
}

/** A dialog that is nothing but a panel around its content. */
export function PanelDialog({ title, children }: PanelDialogProps) {
  return (
    <div role="dialog" aria-modal aria-label={title} className={styles.panel}>
      <SurfacePanel padding={20} cornerRadius={radii.panel} fill={FILL}>
        {children}
      </SurfacePanel>
    </div>
  );
}
