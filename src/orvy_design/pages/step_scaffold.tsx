import type { ReactNode } from 'react';
import { useTexts } from '../../core/texts/use_texts.ts';
import { useFocusWithoutShell } from '../../tv_focus/scope/use_focus_without_shell.ts';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { AnimatedPageBackdrop } from '../backdrop/animated_page_backdrop.tsx';
import { BrandTitle } from '../brand/brand_title.tsx';
import { PageBackButton } from '../controls/page_back_button.tsx';
import { BackNavigationScope } from '../shells/desktop/back_navigation_scope.tsx';
import styles from './step_scaffold.module.css';

interface StepScaffoldProps {
  readonly title: string;
  readonly message?: ReactNode;
  /** Without it the step can't be left backwards. A remote has a key for it. */
  readonly onBack?: (() => void) | undefined;
  /** Whether what is to be done needs more room than a few fields. */
  readonly isWide?: boolean;
  /** What is to be done here. */
  readonly children: ReactNode;
}

/** One step of signing in or starting: what it is about, and beside or below it what to do. */
export function StepScaffold(props: StepScaffoldProps) {
  const { title, message, onBack, isWide = false, children } = props;
  const { common } = useTexts();
  const isTv = useIsTvLayout();
  useFocusWithoutShell();
  const page = (
    <main className={styles.page} data-wide={isWide} aria-label={title}>
      {onBack && !isTv && (
        <div className={styles.back}>
          <PageBackButton label={common.back} onPressed={onBack} />
        </div>
      )}
      <header className={styles.heading}>
        <div className={styles.logo} data-alone={!onBack}>
          <BrandTitle height={40} tone="color" />
        </div>
        <h1>{title}</h1>
        {message && <p>{message}</p>}
      </header>
      <section className={styles.content}>{children}</section>
    </main>
  );
  return (
    <AnimatedPageBackdrop>
      {onBack && !isTv ? <BackNavigationScope onBack={onBack}>{page}</BackNavigationScope> : page}
    </AnimatedPageBackdrop>
  );
}
