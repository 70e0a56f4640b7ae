import { privateName } from '../../core/reporting/redaction/private_name.ts';
import { shortErrorText } from '../../sources/errors/short_error_text.ts';
import { SourceKind } from '../../sources/records/source_kind.ts';
import type { ReachableSource } from '../../sources/store/active_sources.ts';
import { StremioAddonClient } from '../../sources/stremio/client/stremio_addon_client.ts';
import type { StremioStream } from '../../sources/stremio/client/stremio_stream.ts';
import { candidatesFromAddon } from '../candidates/addon_candidates.ts';
import { buildIndexCandidate } from '../candidates/index_candidate.ts';
import { writeBackTmdbAliases } from '../search_index/maintenance/add_aliases.ts';
import type { IndexedEpisodeMatch } from '../search_index/match_by_title.ts';
import type { StreamSearch } from './stream_search.ts';

const ADDON_TIMEOUT_MS = 8_000;
const MIN_CONFIDENCE = 0.5;
/** How long the slow are waited for once there is something to play. */
const PATIENCE_MS = 3_000;

/** What the film database adds to the title that a search begins with. */
export interface TitleFacts {
  readonly otherTitles: readonly string[];
  readonly imdbId?: string;
  /** When other titles of its name came out; none while nobody knows. */
  readonly namesakeYears?: () => Promise<ReadonlySet<number> | undefined>;
}

const TITLE_ALONE: TitleFacts = { otherTitles: [] };

/** A film or an episode, and what its kind knows of looking for it. */
export interface WantedTitle {
  /** An episode plays under the title of its series. */
  readonly title: string;
  readonly mediaKind: 'movie' | 'episode';
  /** The number of the film or the series, and which of them it is. */
  readonly tmdbId?: string;
  readonly tmdbKind: 'movie' | 'series';
  /** Neither of these two fails. */
  readonly otherTitles: Promise<readonly string[]>;
  readonly imdbId: Promise<string | undefined>;
  /** Nor does this. */
  namesakeYears(): Promise<ReadonlySet<number>>;
  findMatches(facts: TitleFacts): Promise<readonly IndexedEpisodeMatch[]>;
  /** Indexes what a panel lists on demand only; answers whether there is more to find now. */
  readMore?(panel: ReachableSource, facts: TitleFacts): Promise<boolean>;
  askAddon(client: StremioAddonClient, imdbId: string): Promise<readonly StremioStream[]>;
}

/** Looks for one title in all sources at the same time: none waits for a slower one. */
export class TitleSearch {
  private namesakeYears: Promise<ReadonlySet<number>> | undefined;

  constructor(
    private readonly search: StreamSearch,
    private readonly wanted: WantedTitle,
  ) {}

  async run(): Promise<void> {
    const { indexed, addons, progress } = this.search;
    const panels = this.wanted.readMore ? indexed.filter(isPanel) : [];
    const others = indexed.filter((source) => !panels.includes(source));
    const firstLook = this.lookByTitleAlone();
    try {
      await Promise.all([
        this.searchIndexed(others, firstLook),
        ...panels.map((panel) => this.searchIndexed([panel], firstLook)),
        this.askAddons(addons),
      ]);
    } finally {
      progress.end();
    }
    await this.rememberOtherTitles();
  }

  /** The film database is waited for only when the index has nothing that is surely the title. */
  private async searchIndexed(
    sources: readonly ReachableSource[],
    firstLook: Promise<void>,
  ): Promise<void> {
    const { progress } = this.search;
    const [isMore] = await Promise.all([this.readMore(sources, TITLE_ALONE), firstLook]);
    if (isMore) await this.lookByTitleAlone();
    if (!progress.isSure) {
      progress.finish([]);
      const facts = this.facts();
      const startTimer = this.search.tmdbPatience.timerFor('title');
      const known = await this.waitWhile(() => !progress.hasFound, facts, undefined, startTimer);
      await this.lookByFacts(sources, known ?? TITLE_ALONE);
      progress.finish(sources);
      if (!known) await this.lookByFacts(sources, await facts);
    }
    progress.finish(sources);
  }

  private async lookByFacts(
    sources: readonly ReachableSource[],
    { otherTitles, imdbId }: TitleFacts,
  ): Promise<void> {
    const { progress, isWanted } = this.search;
    const isNews = otherTitles.length > 0 || imdbId !== undefined;
    if (!(isNews || progress.hasFound) || !isWanted() || progress.isSure) return;
    if (isNews) await this.readMore(sources, { otherTitles, imdbId });
    const namesakeYears = () => this.findNamesakeYears();
    await this.lookIntoIndex({ otherTitles, imdbId, namesakeYears });
  }

  private async facts(): Promise<TitleFacts> {
    const [otherTitles, imdbId] = await Promise.all([this.wanted.otherTitles, this.wanted.imdbId]);
    return { otherTitles, imdbId };
  }

  private async readMore(sources: readonly ReachableSource[], facts: TitleFacts): Promise<boolean> {
    const reads = sources.map(async (source) => this.wanted.readMore?.(source, facts));
    const { progress } = this.search;
    return (await this.waitWhile(() => !progress.isSure, Promise.all(reads), [])).includes(true);
  }

  /** Waits for nobody. Where namesakes matter they are asked for, since the next look needs them. */
  private lookByTitleAlone(): Promise<void> {
    const namesakeYears = async () => void this.findNamesakeYears();
    return this.lookIntoIndex({ ...TITLE_ALONE, namesakeYears });
  }

  private findNamesakeYears(): Promise<ReadonlySet<number>> {
    this.namesakeYears ??= this.askForNamesakes();
    return this.namesakeYears;
  }

  private async askForNamesakes(): Promise<ReadonlySet<number>> {
    const answer: Promise<ReadonlySet<number> | undefined> = this.wanted.namesakeYears();
    const startTimer = this.search.tmdbPatience.timerFor('search');
    const years = await this.waitWhile(() => false, answer, undefined, startTimer);
    // Late, too, it may tell that people should choose.
    if (!years) void answer.then((late) => late?.size && this.search.beginAnew());
    return years ?? new Set();
  }

  /** The result, or the other one when it takes longer than a moment and isn't needed that much. */
  private async waitWhile<Result>(
    isNeeded: () => boolean,
    result: Promise<Result>,
    otherwise: Result,
    startTimer = this.search.startTimer,
  ): Promise<Result> {
    let cancel = (): void => undefined;
    const patience = new Promise<Result>((resolve) => {
      const giveUp = (): void => {
        // Something else may be found meanwhile.
        if (isNeeded()) cancel = this.search.startTimer(PATIENCE_MS, giveUp);
        else resolve(otherwise);
      };
      cancel = startTimer(PATIENCE_MS, giveUp);
    });
    return Promise.race([result, patience]).finally(() => cancel());
  }

  private async lookIntoIndex(facts: TitleFacts): Promise<void> {
    const { indexed, progress } = this.search;
    const matches = await this.wanted.findMatches(facts);
    const candidates = matches
      .filter(({ confidence }) => confidence >= MIN_CONFIDENCE)
      .map(async (match) => {
        const source = indexed.find(({ id }) => id === match.entry.sourceId);
        return source && buildIndexCandidate({ ...this.search, source }, match);
      });
    const playable = (await Promise.all(candidates)).filter((candidate) => candidate !== undefined);
    progress.addIndexed(playable);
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

function isPanel({ type }: ReachableSource): boolean {
  return type === SourceKind.xtream;
}
