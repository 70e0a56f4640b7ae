import { privateName } from '../../core/reporting/redaction/private_name.ts';
import { shortErrorText } from '../../sources/errors/short_error_text.ts';
import type { ReachableSource } from '../../sources/store/active_sources.ts';
import { writeBackTmdbAliases } from '../search_index/maintenance/add_aliases.ts';
import { askAddonForStreams } from './ask_addon_for_streams.ts';
import { type IndexedTitle, IndexSearch } from './index_search.ts';
import { isOutOfReach } from './is_out_of_reach.ts';
import type { StreamSearch } from './stream_search.ts';

/** A film or an episode, and what its kind knows of looking for it. */
export interface WantedTitle extends IndexedTitle {
  /** An episode plays under the title of its series. */
  readonly title: string;
  readonly mediaKind: 'movie' | 'episode';
  /** The number of the film or the series, and which of them it is. */
  readonly tmdbId?: string;
  readonly tmdbKind: 'movie' | 'series';
  /** What addons know it by. */
  addonId(imdbId: string): Promise<string>;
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
    const { progress, reportSourceFailure, keepAsking, beginAnew } = this.search;
    const { title, mediaKind } = this.wanted;
    const ask = async () => {
      const titleId = await this.wanted.addonId(imdbId);
      const type = mediaKind === 'movie' ? 'movie' : 'series';
      const question = { addon, type, titleId, title, mediaKind } as const;
      return askAddonForStreams(this.search, question);
    };
    try {
      progress.addAnswer(await ask());
    } catch (error) {
      progress.keepLast(addon);
      const text = shortErrorText(error);
      console.log(`[Orvy] Source ${privateName(addon.name)} ${mediaKind} search failed: ${text}`);
      reportSourceFailure(addon, error);
      if (isOutOfReach(error)) {
        keepAsking(() => void ask().then(beginAnew, () => undefined));
      }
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
