/*
 * Lays a state panel out as a whole page on the brand's backdrop.
 */
import type { ComponentProps } from 'react';
import { BrandBackdrop } from '../../../orvy_design/backdrop/brand_backdrop.tsx';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import styles from './page_frame.module.css';

/**
 * The density is left out because the component sets it, after the spread; the title is required
 * and must be plain text.
 */
type PageNoticeProps = Omit<ComponentProps<typeof OrvyStatePanel>, 'density' | 'title'> & {
  readonly title: string;
};

/** Fills a page that has nothing else to show. */
export function PageNotice(props: PageNoticeProps) {
  return (
    <BrandBackdrop>
      <div className={styles.notice}>
        <OrvyStatePanel {...props} density="page" />
      </div>
    </BrandBackdrop>
  );
}
