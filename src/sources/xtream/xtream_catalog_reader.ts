import { isTimeout } from '../../core/errors/is_timeout.ts';
import type { SourceException } from '../../core/errors/source_exception.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import { LanguageHints } from '../../titles/language/language_hints.ts';
import { Batches } from '../adapters/batches.ts';
import type { AdapterHost } from '../adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import type { LiveChannel } from '../offer/live_channel.ts';
import type { SearchIndexEntry } from '../offer/search_index_entry.ts';
import type { SourceConfig } from '../records/source_config.ts';
import { type CategoryNames, categoryNamesOf } from './catalog/category_names.ts';
import { type LivePanel, liveChannelOf } from './catalog/live_channel_of.ts';
import { readLivePanel } from './catalog/read_live_panel.ts';
import { filmEntryOf, seriesEntryOf, type TitleContext } from './catalog/title_entries.ts';
import { accountRefusal } from './client/response_errors.ts';
import { type ListAction, XtreamClient } from './client/xtream_client.ts';

const TITLE_GROUPS: readonly ListAction[] = ['get_vod_categories', 'get_series_categories'];

/** Awaited before more is read. */
type Write<Item> = (items: readonly Item[]) => Promise<void>;

/**
 * Reads what a panel offers, list by list, and hands on what the items stand for. Each reading answers
 * how many stand for nothing.
 */
export class XtreamCatalogReader {
  /** Until the panel has answered anything, if only that it refuses. */
  isSilent = true;
  private readonly client: XtreamClient;
  private readonly indexedAt = new Date();
  private readonly titleGroups = new Map<ListAction, CategoryNames>();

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
    const context = await this.titleContext('get_vod_categories');
    return this.read('get_vod_streams', write, (item) => filmEntryOf(item, this.client, context));
  }

  /** Without their episodes: those are asked for one series at a time. */
  async readSeries(write: Write<SearchIndexEntry>): Promise<number> {
    const context = await this.titleContext('get_series_categories');
    return this.read('get_series', write, (item) => seriesEntryOf(item, context));
  }

  /** With what the panel said of them before. */
  async readChannels(write: Write<LiveChannel>, before?: LivePanel): Promise<number> {
    const panel = await this.ask(() => readLivePanel(this.client, before));
    return this.read('get_live_streams', write, (item) =>
      liveChannelOf(item, this.client, this.options, panel),
    );
  }

  /** What the account itself says against being used. */
  async accountRefusal(): Promise<SourceException | undefined> {
    const account = await this.client.getAccount();
    return account && accountRefusal(account);
  }

  /** Films and series learn their languages from the groups of both. */
  private async titleContext(own: ListAction): Promise<TitleContext> {
    const categories = await this.categories(own);
    // Nobody waits for more names from a panel that says nothing.
    if (!this.isSilent) for (const action of TITLE_GROUPS) await this.categories(action);
    const names = [...this.titleGroups.values()].flatMap((known) => [...known.values()]);
    const hints = LanguageHints.fromGroupTitles(names);
    return { categories, hints, sourceId: this.options.sourceId, indexedAt: this.indexedAt };
  }

  /** Titles without their groups are better than none. */
  private async categories(action: ListAction): Promise<CategoryNames> {
    const known = this.titleGroups.get(action);
    if (known) return known;
    const list = await this.ask(() => this.client.getList(action)).catch(() => []);
    const names = categoryNamesOf(list);
    this.titleGroups.set(action, names);
    return names;
  }

  private async ask<Answer>(question: () => Promise<Answer>): Promise<Answer> {
    try {
      const answer = await question();
      this.isSilent = false;
      return answer;
    } catch (error) {
      this.isSilent &&= isTimeout(error);
      throw error;
    }
  }

  private async read<Item>(
    action: ListAction,
    write: Write<Item>,
    itemOf: (item: JsonObject) => Item | undefined,
  ): Promise<number> {
    return this.ask(async () => {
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
    });
  }
}
