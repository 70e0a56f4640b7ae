/*
 * Builds the list of handlers that bring the backend's changes onto this device, one for each kind
 * of record. Each handler is given the repositories or stores it writes to, so this is where a
 * kind is tied to its storage. A new kind needs its handler in this list as well as its own
 * module.
 */
import { clockProvider } from '../../../core/environment/clock.ts';
import { localSettingsStoreProvider } from '../../../core/settings/local_settings_store.ts';
import { keyValueStoreProvider } from '../../../core/storage/key_value_store.ts';
import { liveGroupPreferencesRepositoryProvider } from '../../../live/groups/live_group_preferences_repository.ts';
import { liveHistoryRepositoryProvider } from '../../../live/history/live_history_repository.ts';
import { provider } from '../../../platform/providers/providers.ts';
import { sourcesRepositoryProvider } from '../../../sources/store/sources_repository.ts';
import { epgBindingRepositoryProvider } from '../../../watch_state/epg_binding_repository.ts';
import { favoritesRepositoryProvider } from '../../../watch_state/favorites_repository.ts';
import { playbackProgressRepositoryProvider } from '../../../watch_state/playback_progress_repository.ts';
import { onboardingProgressStoreProvider } from '../../onboarding/onboarding_progress_store.ts';
import { accountFlagHandler } from './account_flag_handler.ts';
import { epgBindingHandler } from './epg_binding_handler.ts';
import { favoritesHandler } from './favorites_handler.ts';
import { lastChannelHandler } from './last_channel_handler.ts';
import { liveGroupHandler } from './live_group_handler.ts';
import { progressHandler } from './progress_handler.ts';
import { settingHandler } from './setting_handler.ts';
import { sourceHandler } from './source_handler.ts';
import type { SyncKindHandler } from './sync_kind_handler.ts';
import { zapHistoryHandler } from './zap_history_handler.ts';

/** Profiles and the Simkl connection have none: who shows them asks the backend. */
export const syncKindHandlersProvider = provider<readonly SyncKindHandler[]>((ref) => {
  // Handed on as a function and not as a time. Favorites, progress and sources call it while they
  // apply changes, so lastPushedAt is the moment of that write, however long ago the list was
  // built.
  const clock = ref.watch(clockProvider);
  // One repository holds two kinds of record. The handler of the last channels and that of the zap
  // history share it, and each replaces only its own part.
  const liveHistory = ref.watch(liveHistoryRepositoryProvider);
  return [
    favoritesHandler(ref.watch(favoritesRepositoryProvider), clock),
    progressHandler(ref.watch(playbackProgressRepositoryProvider), clock),
    liveGroupHandler(ref.watch(liveGroupPreferencesRepositoryProvider)),
    sourceHandler(ref.watch(sourcesRepositoryProvider), clock),
    accountFlagHandler(
      ref.watch(keyValueStoreProvider),
      ref.watch(onboardingProgressStoreProvider),
    ),
    lastChannelHandler(liveHistory),
    zapHistoryHandler(liveHistory),
    epgBindingHandler(ref.watch(epgBindingRepositoryProvider)),
    settingHandler(ref.watch(localSettingsStoreProvider)),
  ];
});
