import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { isJsonObject } from '../../platform/json/json_object.ts';
import {
  AsyncNotifier,
  asyncNotifierProvider,
  AsyncValue,
  sameValue,
} from '../../platform/providers/providers.ts';
import { SourceRecord } from '../records/source_record.ts';
import { activeSourcesProvider } from '../store/active_sources.ts';
import { hasIndexProblem } from './sources_with_index_problems.ts';

const SEEN_KEY = 'orvy_source_issue_seen';

/** The last problem of each source that people were shown, by source id. */
export type SeenIssues = ReadonlyMap<string, string>;

export class SourceIssueSeenNotifier extends AsyncNotifier<SeenIssues> {
  async build(): Promise<SeenIssues> {
    this.ref.listen(activeSourcesProvider, ({ value }) => void this.forgetSolved(value ?? []), {
      immediate: true,
    });
    return this.readStored();
  }

  /** Call it when these sources were shown with their problems. */
  async markSeen(sources: readonly SourceRecord[]): Promise<void> {
    const problems = sources
      .filter(hasIndexProblem)
      .map((source) => [source.id, SourceRecord.indexFailureKey(source)] as const);
    await this.change((seen) => new Map([...seen, ...problems]));
  }

  /** The same problem is news again after the source was well. */
  private async forgetSolved(sources: readonly SourceRecord[]): Promise<void> {
    const solved = new Set(
      sources.filter(({ indexState }) => indexState === 'ready').map(({ id }) => id),
    );
    await this.change((seen) => new Map([...seen].filter(([id]) => !solved.has(id))));
  }

  private async change(edit: (seen: SeenIssues) => SeenIssues): Promise<void> {
    await this.state.future;
    const seen = this.state.value ?? new Map<string, string>();
    const next = edit(seen);
    if (sameValue(seen, next)) return;
    this.state = AsyncValue.data(next);
    try {
      const text = JSON.stringify(Object.fromEntries(next));
      await this.ref.read(keyValueStoreProvider).writeStoredString(SEEN_KEY, text);
    } catch {
      // At worst a problem is shown once more after the next start.
    }
  }

  private async readStored(): Promise<SeenIssues> {
    try {
      const text = await this.ref.read(keyValueStoreProvider).readStoredString(SEEN_KEY);
      const stored: unknown = text ? JSON.parse(text) : {};
      const entries = Object.entries(isJsonObject(stored) ? stored : {});
      return new Map(entries.filter((entry): entry is [string, string] => isText(entry[1])));
    } catch {
      // Unreadable: the problems are shown again.
      return new Map();
    }
  }
}

export const sourceIssueSeenProvider = asyncNotifierProvider(SourceIssueSeenNotifier);

function isText(value: unknown): value is string {
  return typeof value === 'string';
}
