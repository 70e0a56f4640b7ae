/*
 * Fetches one guide through the refresh use case and keeps what people see in step with it. While
 * it runs, the guide is marked as refreshing and an activity is shown. A failed download is
 * recorded in the refresh states and answered, not thrown, so the caller can go on with other
 * guides.
 */
import { errorText } from '../../core/errors/error_text.ts';
import { appActivitiesProvider } from '../../core/notifications/app_activities.ts';
import { privateName } from '../../core/reporting/redaction/private_name.ts';
import { uiLocaleProvider } from '../../core/texts/app_locale.ts';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { invalidateGuideProviders } from '../../live/epg/epg_now_next_provider.ts';
import { guideStatusesProvider } from '../../live/epg/guide_providers.ts';
import { refreshGuideUseCaseProvider } from '../../live/epg/guide_use_cases.ts';
import type { EpgGuideTarget } from '../../live/epg/guides/epg_guide_target.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { sourceRequestOptionsProvider } from '../../sources/adapters/source_request_options_provider.ts';
import { guideFailureOf } from './guide_failure.ts';
import { guideRefreshingProvider, guideRefreshStatesProvider } from './guide_refresh_states.ts';

/**
 * The coordinator matches the channels anew after stored, and after deleted looks whether the
 * guide is wanted again. Failed counts as served.
 */
export type GuideDownloadOutcome = 'stored' | 'failed' | 'deleted';

/** Downloads a guide, and tells people that it does and what came of it. */
export async function downloadGuide(
  providers: Reader,
  target: EpgGuideTarget,
): Promise<GuideDownloadOutcome> {
  const { id, label, sourceId } = target;
  // Awaited before anything is marked: a rejection here goes to the caller and leaves no activity
  // behind.
  const { userAgent } = await providers.read(sourceRequestOptionsProvider.future);
  const refreshing = providers.read(guideRefreshingProvider.notifier);
  const activities = providers.read(appActivitiesProvider.notifier);
  const states = providers.read(guideRefreshStatesProvider.notifier);
  const { guides } = lookupOrvyL10n(providers.read(uiLocaleProvider));
  const activityId = `sync:epg:${id}`;
  refreshing.add(id);
  activities.upsert({ id: activityId, label: guides.refreshingGuide(label), category: 'epg' });
  try {
    await providers.read(refreshGuideUseCaseProvider)({ target, userAgent });
    states.clear(id);
    invalidateGuideProviders(providers, sourceId);
    return 'stored';
  } catch (error) {
    // Nobody wants it any more: that is no failure.
    if (error instanceof Error && error.name === 'AbortError') return 'deleted';
    const failure = guideFailureOf(error);
    // A 410 is logged as permanently blocked, a 503 as sync failed.
    const event = failure.blocked ? 'permanently blocked' : 'sync failed';
    console.log(`[Orvy] EPG ${event} for ${privateName(label)}: ${errorText(error)}`);
    states.set(id, failure);
    return 'failed';
  } finally {
    activities.remove(activityId);
    refreshing.remove(id);
    // Read anew after a failure too, as a failed guide shows the state error.
    providers.invalidate(guideStatusesProvider);
  }
}
