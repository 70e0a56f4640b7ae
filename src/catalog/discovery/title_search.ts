import { privateName } from '../../core/reporting/redaction/private_name.ts';
import { shortErrorText } from '../../sources/errors/short_error_text.ts';
import type { ReachableSource } from '../../sources/store/active_sources.ts';
import { StremioAddonClient } from '../../sources/stremio/client/stremio_addon_client.ts';
import type { StremioStream } from '../../sources/stremio/client/stremio_stream.ts';
import { candidatesFromAddon } from '../candidates/addon_candidates.ts';
import { writeBackTmdbAliases } from '../search_index/maintenance/add_aliases.ts';
import { type IndexedTitle, IndexSearch } from './index_search.ts';
import type { StreamSearch } from './stream_search.ts';

const ADDON_TIMEOUT_MS = 8_000;

/** A film or an episode, and what its kind knows of looking for it. */
export interface WantedTitle extends IndexedTitle {
  /** An episode plays under the title of its series. */
  readonly title: string;
  readonly mediaKind: 'movie' | 'episode';
  /** The number of the film or the series, and which of them it is. */
  readonly tmdbId?: string;
  readonly tmdbKind: 'movie' | 'series';
  askAddon(client: StremioAddonClient, imdbId: string): Promise<readonly StremioStream[]>;
}

/** Looks for one title in all sources at the same time: none waits for a slower one. */
export class TitleSearch {
  constructor(
    private readonly search: StreamSearch,
    private readonly wanted: WantedTitle,
  ) {}

  async run(): Promise<void> {
    const { addons, progress } = this.search;
    const indexSearch = new IndexSearch(this.search, this.wanted);
    try {
      await Promise.all([indexSearch.run(), this.askAddons(addons)]);
    } finally {
      progress.end();
    }
    await this.rememberOtherTitles();
  }

  /** Addons know titles by their IMDb id only. */
  private async askAddons(addons: readonly ReachableSource[]): Promise<void> {
    if (addons.length === 0) return;
    const imdbId = await this.wanted.imdbId;
    if (imdbId && this.search.isWanted()) {
      await Promise.all(addons.map((addon) => this.askAddon(addon, imdbId)));
    }
    this.search.progress.finish(addons);
  }

  private async askAddon(addon: ReachableSource, imdbId: string): Promise<void> {
    const { options, host, progress, reportSourceFailure } = this.search;
    try {
      const patience = { ...options, timeoutMs: ADDON_TIMEOUT_MS };
      const client = StremioAddonClient.fromConfig(addon.configValues, patience, host);
      const streams = await this.wanted.askAddon(client, imdbId);
      progress.addAnswer(candidatesFromAddon(addon, streams, this.wanted));
    } catch (error) {
      const { mediaKind } = this.wanted;
      const text = shortErrorText(error);
      console.log(`[Orvy] Source ${privateName(addon.name)} ${mediaKind} search failed: ${text}`);
      reportSourceFailure(addon, error);
    }
    progress.finish([addon]);
  }

  /** Later searches find it under its other titles too. */
  private async rememberOtherTitles(): Promise<void> {
    const { tmdbId = '', tmdbKind, otherTitles } = this.wanted;
    await writeBackTmdbAliases(this.search.index, {
      titles: await otherTitles,
      sources: this.search.indexed,
      tmdbId,
      kind: tmdbKind,
    });
  }
}
