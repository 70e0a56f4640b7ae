/*
 * Reports a finished home catalogue to analytics, under a name that tells whether somebody with
 * active sources found nothing. The last name and its time are kept in a memo provider, which
 * holds back repetitions.
 */
import type { HomeCatalog } from '../../../catalog/tmdb/tmdb_titles.ts';
import { AnalyticsEvent } from '../../../core/analytics/analytics_event.ts';
import { analyticsServiceProvider } from '../../../core/analytics/analytics_service.ts';
import { clockProvider } from '../../../core/environment/clock.ts';
import { provider, type Reader } from '../../../platform/providers/providers.ts';
import { sourcesNotifierProvider } from '../../../sources/store/sources_notifier.ts';

const REPEATED_AFTER_MS = 30 * 60 * 1000;

interface HomeLoadEventMemo {
  name?: string;
  sentAtMs: number;
}

/** Lasts longer than the page. */
const homeLoadEventMemoProvider = provider<HomeLoadEventMemo>(() => ({ sentAtMs: 0 }));

/** Counts whether people find something on their home, not how often they look. */
export async function sendHomeLoadEvent(
  providers: Reader,
  { heroItem, rows }: HomeCatalog,
): Promise<void> {
  const sources = await providers.read(sourcesNotifierProvider).future.catch(() => undefined);
  const count = sources?.filter(({ isActive }) => isActive).length;
  const isEmpty = !heroItem && rows.every(({ items }) => items.length === 0);
  // When there are no active sources, or they can't be read, count is 0 or undefined and even an
  // empty home is home_loaded.
  const name = isEmpty && count ? 'home_empty_with_sources' : 'home_loaded';
  const memo = providers.read(homeLoadEventMemoProvider);
  const nowMs = providers.read(clockProvider)().getTime();
  // Only the same name is held back, for 30 minutes; a changed one goes out at once. No await lies
  // between this check and the update, so parallel calls can't both pass.
  if (memo.name === name && nowMs - memo.sentAtMs < REPEATED_AFTER_MS) return;
  memo.name = name;
  memo.sentAtMs = nowMs;
  const event = new AnalyticsEvent('catalog', name, undefined, count);
  providers.read(analyticsServiceProvider).trackEvent(event);
}
