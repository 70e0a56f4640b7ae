import { isTimeout } from '../../core/errors/is_timeout.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import { LanguageHints } from '../../titles/language/language_hints.ts';
import { Batches } from '../adapters/batches.ts';
import type { AdapterHost } from '../adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import type { LiveChannel } from '../offer/live_channel.ts';
import type { SearchIndexEntry } from '../offer/search_index_entry.ts';
import type { SourceConfig } from '../records/source_config.ts';
import { type CategoryNames, categoryNamesOf } from './catalog/category_names.ts';
import { liveChannelOf } from './catalog/live_channel_of.ts';
import { readLivePanel } from './catalog/read_live_panel.ts';
import { filmEntryOf, seriesEntryOf, type TitleContext } from './catalog/title_entries.ts';
import { type ListAction, XtreamClient } from './client/xtream_client.ts';

/** Awaited before more is read. */
type Write<Item> = (items: readonly Item[]) => Promise<void>;

interface TitleGroups extends Omit<TitleContext, 'categories'> {
  readonly films: CategoryNames;
  readonly series: CategoryNames;
}

/**
 * Reads what a panel offers, list by list, and hands on what the items stand for. Each reading answers
 * how many stand for nothing.
 */
export class XtreamCatalogReader {
  /** Until the panel has answered anything, if only that it refuses. */
  isSilent = true;
  private readonly client: XtreamClient;
  private groups?: Promise<TitleGroups>;

  constructor(
    host: AdapterHost,
    config: SourceConfig,
    private readonly options: SourceRequestOptions & { readonly sourceId: string },
  ) {
    this.client = XtreamClient.fromConfig(config, options, host);
  }

  /** Where the panel is, without the "/" at its end. */
  get baseUrl(): string {
    return this.client.baseUrl;
  }

  async readFilms(write: Write<SearchIndexEntry>): Promise<number> {
    const { films: categories, ...context } = await this.titleGroups();
    return this.read('get_vod_streams', write, (item) =>
      filmEntryOf(item, this.client, { ...context, categories }),
    );
  }

  /** Without their episodes: those are asked for one series at a time. */
  async readSeries(write: Write<SearchIndexEntry>): Promise<number> {
    const { series: categories, ...context } = await this.titleGroups();
    return this.read('get_series', write, (item) =>
      seriesEntryOf(item, { ...context, categories }),
    );
  }

  /** With the names that the groups had before, by their keys. */
  async readChannels(write: Write<LiveChannel>, groupNames?: CategoryNames): Promise<number> {
    const panel = await readLivePanel(this.client, groupNames);
    return this.read('get_live_streams', write, (item) =>
      liveChannelOf(item, this.client, this.options, panel),
    );
  }

  /** Films and series learn their languages from the groups of both. */
  private titleGroups(): Promise<TitleGroups> {
    this.groups ??= (async () => {
      const films = await this.categories('get_vod_categories');
      const series = await this.categories('get_series_categories');
      const hints = LanguageHints.fromGroupTitles([...films.values(), ...series.values()]);
      return { films, series, hints, sourceId: this.options.sourceId, indexedAt: new Date() };
    })();
    return this.groups;
  }

  /** Titles without their groups are better than none. */
  private async categories(action: ListAction): Promise<CategoryNames> {
    try {
      const names = categoryNamesOf(await this.client.getList(action));
      this.isSilent = false;
      return names;
    } catch (error) {
      this.isSilent &&= isTimeout(error);
      return new Map();
    }
  }

  private async read<Item>(
    action: ListAction,
    write: Write<Item>,
    itemOf: (item: JsonObject) => Item | undefined,
  ): Promise<number> {
    const batches = new Batches<Item>(write);
    let skipped = 0;
    for await (const objects of this.client.streamList(action)) {
      this.isSilent = false;
      const items = objects.map(itemOf).filter((item) => item !== undefined);
      skipped += objects.length - items.length;
      await batches.add(items);
    }
    await batches.end();
    return skipped;
  }
}
