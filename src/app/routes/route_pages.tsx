/*
 * Builds the pages that the routes hand to the navigator, each one a kind of transition together
 * with framed content. The frames keep a screen clear of the desktop's header and the phone's
 * bars, and which of them are needed depends on whether the page is a tab, is pushed over another
 * or stands alone. In the pages built here the guard sits directly around the given screen, so the
 * frames outside it remain when the screen fails. Two path checks at the end decide how far a tab
 * reaches up.
 */
import type { ReactNode } from 'react';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { AnimatedPageBackdrop } from '../../orvy_design/backdrop/animated_page_backdrop.tsx';
import { DesktopHeaderInset } from '../../orvy_design/shells/desktop_header_inset.tsx';
import { instantKind, type Page } from '../../platform/navigator/page.ts';
import { OverTabFrame } from './page_frame/over_tab_frame.tsx';
import { PageArtOwner } from './page_frame/page_art_owner.tsx';
import styles from './page_frame/page_frame.module.css';
import { PageGuard } from './page_frame/page_guard.tsx';
import { PageInsetPaint } from './page_frame/page_inset_paint.tsx';
import { ShellPageBody } from './page_frame/shell_page_body.tsx';
import { detailsKindFor } from './page_kinds/details_kinds.tsx';
import { onboardingKind, profileSelectionKind } from './page_kinds/fade_kinds.tsx';
import { slideKind } from './page_kinds/slide_kind.tsx';
import { tabKindFor } from './page_kinds/tab_kinds.tsx';

const ONBOARDING_LIGHT = 0.6;

export function instantRoutePage(screen: ReactNode): Page {
  return { kind: instantKind, content: <PageGuard>{screen}</PageGuard> };
}

/** An instant page that keeps clear of the shell around it. */
export function instantShellPage(screen: ReactNode): Page {
  // It is not the root of a tab, so it ends above the phone's bar, but it begins below the phone's
  // header as most tabs do.
  return {
    kind: instantKind,
    content: (
      <DesktopHeaderInset underHeader={false}>
        <ShellPageBody inShellTab={false} tallTopInset>
          <PageGuard>{screen}</PageGuard>
        </ShellPageBody>
      </DesktopHeaderInset>
    ),
  };
}

/** A page pushed over another. */
export function slideRoutePage(screen: ReactNode): Page {
  // The page on a phone ends above the bar, so the strip painted behind it hides what would show
  // from below. The art owner is outermost and keeps the lower page's backdrop away for as long as
  // this page is mounted.
  return {
    kind: slideKind,
    content: (
      <PageArtOwner>
        <DesktopHeaderInset underHeader={false}>
          <PageInsetPaint>
            <ShellPageBody inShellTab={false} tallTopInset={false}>
              <PageGuard>{screen}</PageGuard>
            </ShellPageBody>
          </PageInsetPaint>
        </DesktopHeaderInset>
      </PageArtOwner>
    ),
  };
}

export function profileSelectionRoutePage(screen: ReactNode, surface: AppSurface): Page {
  // Only phones animate this page; a TV and a desktop show it at once.
  const kind = surface === 'mobile' ? profileSelectionKind : instantKind;
  return { kind, content: <PageGuard>{screen}</PageGuard> };
}

/**
 * The path is needed besides the screen, because it decides both insets. '/home' reaches up under
 * the desktop's header but begins below the phone's, while '/search' begins below both.
 */
export function shellTabPage(screen: ReactNode, path: string, surface: AppSurface): Page {
  return {
    kind: tabKindFor(surface),
    content: (
      <DesktopHeaderInset underHeader={routeHasAmbientArt(path)}>
        <ShellPageBody inShellTab tallTopInset={routeUsesTallTopInset(path)}>
          <PageGuard>{screen}</PageGuard>
        </ShellPageBody>
      </DesktopHeaderInset>
    ),
  };
}

export function titleDetailsPage(screen: ReactNode, surface: AppSurface, hasHero: boolean): Page {
  // On a desktop the frame that leads back goes around the guard, so going back still works when
  // the screen has failed.
  const page = <PageGuard>{screen}</PageGuard>;
  return {
    kind: detailsKindFor(surface, hasHero),
    content: surface === 'desktop' ? <OverTabFrame>{page}</OverTabFrame> : page,
  };
}

export function onboardingRoutePage(screen: ReactNode): Page {
  return { kind: onboardingKind, content: <PageGuard>{screen}</PageGuard> };
}

/** Pages of the settings, as the onboarding shows them: on a background of their own. */
export function onboardingPageFrame(screen: ReactNode): ReactNode {
  // This returns content and not a page, so that the caller can put it into a sliding one.
  return (
    <AnimatedPageBackdrop intensity={ONBOARDING_LIGHT}>
      <div className={styles.safeArea}>{screen}</div>
    </AnimatedPageBackdrop>
  );
}

/** Settings and the live page have no search field above them on a phone. */
export function routeUsesTallTopInset(path: string): boolean {
  // The prefix covers the pages below the settings as well, while '/live' has to match exactly.
  return !path.startsWith('/settings') && path !== '/live';
}

export function routeHasAmbientArt(path: string): boolean {
  // The trailing slash asks for a title: '/details/1' counts, a bare '/details' does not.
  return path === '/home' || path.startsWith('/details/') || path.startsWith('/series/');
}
