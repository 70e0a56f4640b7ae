import type { ReactNode } from 'react';
import { useTexts } from '../../core/texts/use_texts.ts';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { BackKeyScope } from '../../tv_focus/scope/back_key_scope.tsx';
import { useFocusWithoutShell } from '../../tv_focus/scope/use_focus_without_shell.ts';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { BrandBackdrop } from '../backdrop/brand_backdrop.tsx';
import { PageBackButton } from '../controls/page_back_button.tsx';
import { BackNavigationScope } from '../shells/desktop/back_navigation_scope.tsx';
import { DesktopScrollWrapper } from '../shells/desktop/desktop_scroll_wrapper.tsx';
import { useIsEmbeddedPage } from './embedded_page.ts';
import styles from './settings_subpage_scaffold.module.css';

interface SettingsSubpageScaffoldProps {
  readonly title: string;
  readonly description?: string;
  /** Where back leads, in words; the settings when left out. */
  readonly backLabel?: string;
  /** Cards and forms, one below the other. */
  readonly children: ReactNode;
}

/** What all pages below the settings have in common. */
export function SettingsSubpageScaffold(props: SettingsSubpageScaffoldProps) {
  const { title, description, children } = props;
  const { shell } = useTexts();
  const isTv = useIsTvLayout();
  const router = useRouter();
  const content = (
    <div className={styles.content}>
      <header className={styles.heading}>
        <h1>{title}</h1>
        {description && <p>{description}</p>}
      </header>
      {children}
    </div>
  );
  useFocusWithoutShell();
  if (useIsEmbeddedPage()) return content;

  const leave = (): true => {
    // Whoever came from elsewhere goes back there.
    if (!router.pop()) router.go('/settings');
    return true;
  };
  const page = (
    <DesktopScrollWrapper>
      <main className={styles.page} data-tv={isTv} aria-label={title}>
        {/* A remote has a key for it. */}
        {!isTv && (
          <div className={styles.back}>
            <PageBackButton label={props.backLabel ?? shell.settings} onPressed={leave} />
          </div>
        )}
        {content}
      </main>
    </DesktopScrollWrapper>
  );
  return (
    <BrandBackdrop>
      {isTv ? (
        // Where nothing lies below the page, the key would lead out of the app.
        <BackKeyScope onBack={() => !router.canPop() && leave()}>{page}</BackKeyScope>
      ) : (
        <BackNavigationScope onBack={leave}>{page}</BackNavigationScope>
      )}
    </BrandBackdrop>
  );
}
