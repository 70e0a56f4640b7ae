/*
 * Sorts the providers that run for their side effects into three groups, named after the phase of
 * the app in which each group has to be running. It is a plain table: it holds references to the
 * providers and listens to none of them itself, so a provider missing here gets no start from this
 * place. The record type names the three groups, so the compiler rejects one that is left out or
 * misspelled.
 */
import { backgroundSyncProvider } from '../../account/sync/background_sync.ts';
import { syncEventListenerProvider } from '../../account/sync/sync_event_listener.ts';
import { backgroundSourceSyncProvider } from '../../indexing/background_source_sync.ts';
import { guideRefreshTriggerProvider } from '../../indexing/guides/guide_refresh_trigger.ts';
import { sourceChangeReactionsProvider } from '../../indexing/refresh/source_change_reactions.ts';
import { refreshOnPressProvider } from '../../indexing/refresh_on_press.ts';
import { liveCatalogWarmupProvider } from '../../live/channels/live_catalog_warmup.ts';
import { nativeRecoveryAtStartProvider } from '../../native_player/recovery/recover_native_playback.ts';
import type { Provider } from '../../platform/providers/providers.ts';
import { homeCatalogProvider } from '../../screens/home/data/home_catalog.ts';
import { damageNoticeProvider } from './damage_notice.ts';
import { startupSyncNoticeProvider } from './startup_sync_notice.ts';
import { updateReactionsProvider } from './update_reactions.ts';

/**
 * The lists mix providers of unrelated values, hence `unknown`: whoever runs a list can count on
 * the work being done, but not on a result.
 */
type Tasks = readonly Provider<unknown>[];

/** Providers whose work is a side effect. The root keeps them running; whoever has one adds it here. */
export const startupTasks: Readonly<Record<'always' | 'beforeMainApp' | 'withMainApp', Tasks>> = {
  always: [
    backgroundSyncProvider,
    syncEventListenerProvider,
    sourceChangeReactionsProvider,
    startupSyncNoticeProvider,
    updateReactionsProvider,
  ],
  /** So that the home has its data when the last gate opens. */
  beforeMainApp: [homeCatalogProvider],
  withMainApp: [
    damageNoticeProvider,
    nativeRecoveryAtStartProvider,
    liveCatalogWarmupProvider,
    backgroundSourceSyncProvider,
    guideRefreshTriggerProvider,
    refreshOnPressProvider,
  ],
};
