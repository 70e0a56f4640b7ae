/*
 * Offers the live history as four narrow providers, two that read and two that save, so that
 * callers depend on a function or a one-method interface and not on the whole repository. Each
 * forwards to the repository that it watches and adds no rules of its own.
 */
import { provider } from '../../platform/providers/providers.ts';
import { liveHistoryRepositoryProvider } from './live_history_repository.ts';
import type { LastChannelRecord, ZapHistoryEntry } from './watched_channel.ts';

export interface LastChannelUseCase {
  load(): Promise<LastChannelRecord | undefined>;
}

export const lastChannelUseCaseProvider = provider<LastChannelUseCase>((ref) => {
  const history = ref.watch(liveHistoryRepositoryProvider);
  return { load: () => history.loadLastChannel() };
});

export type SaveLastChannel = (record: LastChannelRecord) => Promise<void>;

export const saveLastChannelProvider = provider<SaveLastChannel>((ref) => {
  const history = ref.watch(liveHistoryRepositoryProvider);
  return (record) => history.saveLastChannel(record);
});

export interface ZapHistoryUseCase {
  recent(): Promise<readonly ZapHistoryEntry[]>;
}

/**
 * Gives at most the repository's limit of entries, not the full stored list.
 */
export const zapHistoryUseCaseProvider = provider<ZapHistoryUseCase>((ref) => {
  const history = ref.watch(liveHistoryRepositoryProvider);
  return { recent: () => history.recentZapHistory() };
});

export type AddZapHistoryEntry = (entry: ZapHistoryEntry) => Promise<void>;

/**
 * Failures of the store or the sync queue reach the caller through the promise.
 */
export const addZapHistoryEntryProvider = provider<AddZapHistoryEntry>((ref) => {
  const history = ref.watch(liveHistoryRepositoryProvider);
  return (entry) => history.addZapHistoryEntry(entry);
});
