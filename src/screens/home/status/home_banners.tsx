/*
 * Stacks up to three banners above the home's rows: connection trouble, no active source, and
 * problems with sources. Each banner watches its own state and draws nothing when it has nothing
 * to say. The first two exclude each other, as both ask homeDegradedProvider, but the third can
 * stand beside either. On a TV the lines that remain can't be tapped.
 */
import { accountSessionProvider } from '../../../account/auth/account_session.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { RowFocusGroup } from '../../../orvy_design/focus/row_focus_group.tsx';
import { colors } from '../../../orvy_design/theme/colors.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import type { Reader } from '../../../platform/providers/providers.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { unseenSourceIssuesProvider } from '../../../sources/problems/unseen_source_issues.ts';
import { sourcesNotifierProvider } from '../../../sources/store/sources_notifier.ts';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import { homeDegradedProvider } from '../data/home_state.ts';
import { homeCatalogBackoffProvider, tmdbHomeCatalogProvider } from '../data/tmdb_home_catalog.ts';
import { HomeBannerLine } from './home_banner_line.tsx';
import styles from './home_banners.module.css';
import { homeOfflineSessionProvider } from './home_session.ts';
import { summarizeSourceIssues } from './source_issue_summary.ts';

/** What keeps the home from being complete. */
export function HomeBanners({ isCentred = false }: { isCentred?: boolean }) {
  return (
    <RowFocusGroup>
      <div className={styles.banners} data-centred={isCentred}>
        <OfflineBanner />
        <NoSourceBanner />
        <SourceIssueBanner />
      </div>
    </RowFocusGroup>
  );
}

function OfflineBanner() {
  const { home, common } = useTexts();
  const providers = useProviders();
  const isTv = useIsTvLayout();
  const isDegraded = useProvider(homeDegradedProvider);
  // The rail of a TV tells of the backend on every page.
  const isToldElsewhere = useProvider(homeOfflineSessionProvider) && isTv;
  // On a TV this stays silent if the session is offline, but still speaks when the home is
  // degraded for another reason.
  if (!isDegraded || isToldElsewhere) return null;
  const line = { text: home.offline, dotColor: colors.faintWhite };
  if (isTv) return <HomeBannerLine {...line} />;
  return (
    <HomeBannerLine
      {...line}
      actionLabel={common.retry}
      onTap={() => retryHomeConnection(providers)}
    />
  );
}

function retryHomeConnection(providers: Reader): void {
  // The backoff is cleared before the catalog is invalidated, so that the new load doesn't start
  // under the old delay. Reconnecting the account is set off last and not awaited; its outcome
  // shows through the providers.
  providers.read(homeCatalogBackoffProvider).reset();
  providers.invalidate(tmdbHomeCatalogProvider);
  void providers.read(accountSessionProvider.notifier).reconnectNow();
}

function NoSourceBanner() {
  const { home } = useTexts();
  const router = useRouter();
  const isTv = useIsTvLayout();
  // An undefined value means the sources aren't known yet, which doesn't count as none. An empty
  // list does, and so does a list in which no source is active.
  const hasNone = useProvider(
    sourcesNotifierProvider,
    ({ value }) => value !== undefined && !value.some(({ isActive }) => isActive),
  );
  // The hook must stay on the left of the "or": on the right it would be skipped whenever there is
  // a source, and the order of hooks would change between renders.
  if (useProvider(homeDegradedProvider) || !hasNone) return null;
  if (isTv) return <HomeBannerLine text={home.noSourceOnTv} />;
  return (
    <HomeBannerLine
      text={home.noSource}
      actionLabel={home.setUpSources}
      onTap={() => void router.push('/settings/sources/add')}
    />
  );
}

function SourceIssueBanner() {
  const texts = useTexts();
  const router = useRouter();
  const isTv = useIsTvLayout();
  // The issues are read before the early return below, on a TV too, because the hook has to run on
  // every render.
  const issue = summarizeSourceIssues(texts, useProvider(unseenSourceIssuesProvider));
  if (isTv || !issue) return null;
  return (
    <HomeBannerLine
      text={issue.label}
      dotColor={colors.warningAmber}
      actionLabel={texts.home.check}
      onTap={() => void router.push(issue.route)}
    />
  );
}
