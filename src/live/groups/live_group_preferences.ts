/*
 * Offers the stored order and visibility of a source's live groups as providers, for reading and
 * for writing. Both readers call `followPreferences` first, which ties them to the user and to the
 * repository's `changes`, and then load through a use case. The setters turn one change object
 * into a repository call. The repository sends the source id once it has stored the change, and
 * that makes the readers of that source load again, so no setter has to refresh them.
 */
import { watchUser } from '../../core/session/user_scope.ts';
import { asyncProvider, family, provider, type Ref } from '../../platform/providers/providers.ts';
import { type SourceId, sourceIdOf } from '../../sources/records/source_id.ts';
import { liveGroupPreferencesRepositoryProvider } from './live_group_preferences_repository.ts';

export type LiveGroupOrderUseCase = (sourceId: SourceId) => Promise<readonly string[]>;

export const liveGroupOrderUseCaseProvider = provider<LiveGroupOrderUseCase>((ref) => {
  const preferences = ref.watch(liveGroupPreferencesRepositoryProvider);
  return (sourceId) => preferences.order(sourceId);
});

export type LiveGroupVisibilityUseCase = (
  sourceId: SourceId,
) => Promise<ReadonlyMap<string, boolean>>;

export const liveGroupVisibilityUseCaseProvider = provider<LiveGroupVisibilityUseCase>((ref) => {
  const preferences = ref.watch(liveGroupPreferencesRepositoryProvider);
  return (sourceId) => preferences.visibilityMap(sourceId);
});

/** The user's order of a source's groups; empty where there is none. */
export const liveGroupOrderProvider = family((sourceId: string) =>
  asyncProvider(async (ref) => {
    // Listens before the load starts, so a change that is stored while it runs still leads to
    // another one.
    const id = followPreferences(ref, sourceId);
    return ref.watch(liveGroupOrderUseCaseProvider)(id);
  }),
);

/** Whether each group of a source is shown; a missing one is. */
export const liveGroupVisibilityProvider = family((sourceId: string) =>
  asyncProvider(async (ref) => {
    const id = followPreferences(ref, sourceId);
    return ref.watch(liveGroupVisibilityUseCaseProvider)(id);
  }),
);

export interface LiveGroupOrderChange {
  readonly sourceId: SourceId;
  readonly groupKeys: readonly string[];
}

export type SetLiveGroupOrder = (change: LiveGroupOrderChange) => Promise<void>;

export const setLiveGroupOrderProvider = provider<SetLiveGroupOrder>((ref) => {
  const preferences = ref.watch(liveGroupPreferencesRepositoryProvider);
  // Only the order is replaced; the repository keeps the stored visibility.
  return ({ sourceId, groupKeys }) => preferences.saveOrder(sourceId, groupKeys);
});

export interface LiveGroupsVisibilityChange {
  readonly sourceId: SourceId;
  /** All that is remembered from now on. */
  readonly visibility: ReadonlyMap<string, boolean>;
}

export type SetLiveGroupsVisibility = (change: LiveGroupsVisibilityChange) => Promise<void>;

export const setLiveGroupsVisibilityProvider = provider<SetLiveGroupsVisibility>((ref) => {
  const preferences = ref.watch(liveGroupPreferencesRepositoryProvider);
  // The stored order stays, but a group left out of the map counts as shown again.
  return ({ sourceId, visibility }) => preferences.save(sourceId, visibility);
});

export interface LiveGroupVisibilityChange {
  readonly sourceId: SourceId;
  readonly groupKey: string;
  readonly visible: boolean;
}

export type SetLiveGroupVisibility = (change: LiveGroupVisibilityChange) => Promise<void>;

export const setLiveGroupVisibilityProvider = provider<SetLiveGroupVisibility>((ref) => {
  const preferences = ref.watch(liveGroupPreferencesRepositoryProvider);
  // Edits one entry within the repository's queue, so two quick toggles do not undo each other as
  // two whole maps could.
  return ({ sourceId, groupKey, visible }) =>
    preferences.setGroupVisible(sourceId, groupKey, visible);
});

/** Reads again after a change, also one that came from another device, and for another profile. */
function followPreferences(ref: Ref, sourceId: string): SourceId {
  const id = sourceIdOf(sourceId);
  // The repository looks up the profile only when it reads and sends nothing when that changes, so
  // the switch has to be watched here.
  watchUser(ref);
  const { changes } = ref.watch(liveGroupPreferencesRepositoryProvider);
  // `changes` tells of all sources, hence the comparison. What `listen` returns goes to
  // `onDispose`, or each new run would add one more listener.
  ref.onDispose(changes.listen((changed) => changed === id && ref.invalidateSelf()));
  return id;
}
