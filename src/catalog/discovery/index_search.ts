import type { StartTimer } from '../../core/environment/timer.ts';
import { SourceKind } from '../../sources/records/source_kind.ts';
import type { ReachableSource } from '../../sources/store/active_sources.ts';
import { normalizeTitle } from '../../titles/names/normalize_title.ts';
import { buildIndexCandidate } from '../candidates/index_candidate.ts';
import { withLikelyLanguages } from '../candidates/likely_languages.ts';
import { isSure } from '../candidates/match_rank.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import { isHeardIn } from '../ranking/compare_candidates.ts';
import type { IndexedEpisodeMatch } from '../search_index/match_by_title.ts';
import { type Namesakes, NO_NAMESAKES, UNKNOWN_NAMESAKES } from './namesakes.ts';
import type { StreamSearch } from './stream_search.ts';

const MIN_CONFIDENCE = 0.5;
/** How long the slow are waited for once there is something to play. */
const PATIENCE_MS = 3_000;
/** The same for a version in the viewer's language that may have another name. */
const MOMENT_MS = 600;

/** What the film database adds to the title that a search begins with. */
export interface TitleFacts {
  readonly otherTitles: readonly string[];
  readonly imdbId?: string;
  /** The others of one of its names; none while nobody has waited for them. */
  readonly namesakes?: (name: string) => Promise<Namesakes | undefined>;
}

const TITLE_ALONE: TitleFacts = { otherTitles: [] };

/** What the kind of a title knows of looking for it in the index. */
export interface IndexedTitle {
  /** In which people watch, if it isn't what the settings say. */
  readonly language?: string;
  /** Neither of these two fails. */
  readonly otherTitles: Promise<readonly string[]>;
  readonly imdbId: Promise<string | undefined>;
  /** Nor does this. */
  namesakes(name: string): Promise<Namesakes>;
  findMatches(facts: TitleFacts): Promise<readonly IndexedEpisodeMatch[]>;
  /**
   * Indexes what a panel lists on demand only; answers whether there is more to find now. With a language, what is
   * surely in others waits.
   */
  readMore?(panel: ReachableSource, facts: TitleFacts, language?: string): Promise<boolean>;
  /** Whether a panel surely has it in a language, but was never asked for what it lists on demand. */
  hasUnread?(panel: ReachableSource, facts: TitleFacts, language: string): Promise<boolean>;
}

/** Looks for one title in all sources whose titles are indexed. */
export class IndexSearch {
  private readonly language: string | undefined;
  private readonly namesakes = new Map<string, Promise<Namesakes>>();
  /** What sources call the entries that have its number. */
  private readonly numberedNames = new Set<string>();
  /** The title alone wasn't enough. */
  private hasOtherNames = false;
  /** Over when nothing is left to find that might play instead. */
  private looks: Promise<unknown> = Promise.resolve();
  /** The same for each panel. */
  private panelLooks: readonly (readonly [ReachableSource, Promise<void>])[] = [];
  /** While what was found is held back for a version that may have another name. */
  private moment?: Promise<void>;
  /** While it is held back for what panels are asked for just now. */
  private reading?: Promise<void>;

  constructor(
    private readonly search: StreamSearch,
    private readonly wanted: IndexedTitle,
  ) {
    this.language = wanted.language ?? search.language;
  }

  async run(): Promise<void> {
    const { indexed, progress } = this.search;
    const panels = this.wanted.readMore ? indexed.filter(isPanel) : [];
    const others = indexed.filter((source) => !panels.includes(source));
    const firstLook = this.lookByTitleAlone();
    this.panelLooks = panels.map((panel) => [panel, this.searchPanel(panel, firstLook)]);
    const panelLooks = this.panelLooks.map(([, look]) => look);
    const looks = Promise.all([firstLook.then(() => this.lookFurther(others)), ...panelLooks]);
    this.looks = looks.catch(() => undefined);
    // Nobody waits for those in other languages.
    const versions = this.panelLooks.map(async ([panel, look]) => {
      await look;
      if (progress.isSure) await this.addVersions([panel], TITLE_ALONE);
    });
    await Promise.all([looks, ...versions]);
    await Promise.all([this.moment, this.reading]);
    if (progress.isSure) await this.addOtherNames();
  }

  private async searchPanel(panel: ReachableSource, firstLook: Promise<void>): Promise<void> {
    const { progress, silentPanels } = this.search;
    const isRead = this.readMore([panel], TITLE_ALONE, this.language);
    const isToldInTime = this.waitWhile(() => false, isRead, false);
    const [isMore, isInTime] = await Promise.all([isRead, isToldInTime, firstLook]);
    if (isInTime) silentPanels.delete(panel.id);
    // Another search may have read the episodes since the first look.
    if (isMore || !progress.speaks(this.language)) await this.lookByTitleAlone();
    if (!progress.isSure && (await this.readMore([panel], TITLE_ALONE))) {
      await this.lookByTitleAlone();
    }
    await this.lookFurther([panel]);
  }

  /** The film database is waited for only where it might change what plays. */
  private async lookFurther(sources: readonly ReachableSource[]): Promise<void> {
    const { progress, tmdbPatience } = this.search;
    if (sources.length > 0 && !this.isSettled) {
      if (await this.mayFindBetter(sources)) {
        progress.finish([]);
        const facts = this.facts();
        const startTimer = tmdbPatience.timerFor('title');
        const known = await this.waitWhile(() => !progress.hasFound, facts, undefined, startTimer);
        await this.lookByFacts(sources, known ?? TITLE_ALONE);
        progress.finish(sources);
        if (!known) await this.lookByFacts(sources, await facts);
      } else if (this.moment && (await this.areSpoken(sources))) {
        const look = this.facts().then((facts) => this.lookByFacts(sources, facts));
        await Promise.race([look, this.moment]);
      }
    }
    progress.finish(sources);
  }

  /**
   * What was found in other languages is held back for a moment where there may be a version in the viewer's: people
   * press Play as soon as they can.
   */
  private holdBackForeign(): void {
    const { progress } = this.search;
    const isForeign = progress.isSure && progress.tellsLanguage && !progress.speaks(this.language);
    if (this.reading || !this.language || !isForeign) return;
    if (!this.hasOtherNames) this.moment = this.holdBackDuring(this.waitForOtherName());
    const waits = this.panelLooks.map(([panel, look]) => this.waitForPanel(panel, look));
    // That may take seconds, in which people can play what an addon has.
    this.reading = this.holdBackDuring(Promise.all(waits), () => !progress.hasAnswers);
  }

  private async holdBackDuring(wait: Promise<unknown>, isWorthIt = () => true): Promise<void> {
    const { progress } = this.search;
    let isOver = false;
    progress.holdBackWhile(() => !isOver && isWorthIt() && !progress.speaks(this.language));
    await wait.catch(() => undefined);
    isOver = true;
    progress.finish([]);
  }

  /**
   * Until it has told what it surely has in the viewer's language, be it under a name that the film database knows by
   * then. Who was waited for in vain must answer in time before anybody waits again.
   */
  private async waitForPanel(panel: ReachableSource, look: Promise<void>): Promise<void> {
    const { language = '', wanted } = this;
    const { silentPanels } = this.search;
    if (silentPanels.has(panel.id)) return;
    const hasUnread = (facts: TitleFacts) => wanted.hasUnread?.(panel, facts, language);
    const isNamed = await hasUnread(TITLE_ALONE);
    const known = this.facts();
    const facts = isNamed ? TITLE_ALONE : await Promise.race([known, this.moment ?? known]);
    if (!facts || !(isNamed || (await hasUnread(facts)))) return;
    let isSilent = true;
    const hear = async (): Promise<void> => {
      await wanted.readMore?.(panel, facts, language);
      // A refusal is an answer, too.
      isSilent = false;
    };
    const answer = isNamed ? look : this.lookByFacts([panel], facts);
    await this.waitWhile(() => false, Promise.all([answer, hear()]), undefined);
    if (isSilent) silentPanels.add(panel.id);
  }

  private async waitForOtherName(): Promise<void> {
    const { indexed, tmdbPatience } = this.search;
    if (!(await this.areSpoken(indexed))) return;
    const startTimer: StartTimer = (_, giveUp) => tmdbPatience.timerFor('title')(MOMENT_MS, giveUp);
    await this.waitWhile(() => false, this.looks, undefined, startTimer);
  }

  /** Whether any of these sources has films, or series, in the viewer's language. */
  private async areSpoken(sources: readonly ReachableSource[]): Promise<boolean> {
    const { language = '', search } = this;
    const part = this.wanted.readMore ? 'series' : 'movies';
    const answers = sources.map(({ id }) => search.speaks({ sourceId: id, part, language }));
    return (await Promise.all(answers)).includes(true);
  }

  /** Nothing else would rather play than what was found. */
  private get isSettled(): boolean {
    const { progress } = this.search;
    if (!progress.isSure) return false;
    // What tells no language may well be in the viewer's.
    const isPlain = !progress.tellsLanguage && !this.hasOtherNames && this.numberedNames.size === 0;
    return isPlain || progress.speaks(this.language);
  }

  /**
   * Whether there is something in the viewer's language that the film database could tell to be the title: it is called
   * like what has the number, which may be wrong, or may be a namesake.
   */
  private async mayFindBetter(sources: readonly ReachableSource[]): Promise<boolean> {
    if (this.hasOtherNames || !this.search.progress.isSure) return true;
    const doubtful = new Set<string>();
    const atBest: TitleFacts = {
      otherTitles: [...this.numberedNames],
      namesakes: async (name) => {
        doubtful.add(name);
        return NO_NAMESAKES;
      },
    };
    await this.readMore(sources, atBest, this.language);
    const found = await this.findCandidates(atBest);
    const isBetter = found.some((one) => isSure(one) && isHeardIn(one, this.language));
    if (isBetter) this.askForNamesakes(doubtful);
    return isBetter;
  }

  private async lookByFacts(
    sources: readonly ReachableSource[],
    { otherTitles, imdbId }: TitleFacts,
  ): Promise<void> {
    const { progress, isWanted } = this.search;
    const isNews = otherTitles.length > 0 || imdbId !== undefined;
    if (!(isNews || progress.hasFound) || !isWanted() || this.isSettled) return;
    const facts = { otherTitles, imdbId, namesakes: (name: string) => this.findNamesakes(name) };
    this.hasOtherNames ||= isNews;
    if (isNews) await this.readMore(sources, facts, this.language);
    await this.look(facts);
    if (isNews && !progress.isSure && (await this.readMore(sources, facts))) await this.look(facts);
  }

  private async addVersions(sources: readonly ReachableSource[], facts: TitleFacts): Promise<void> {
    const { isWanted, progress } = this.search;
    if (!isWanted()) return;
    const reads = sources.map(async (source) => this.wanted.readMore?.(source, facts));
    await Promise.all(reads);
    await this.look({ namesakes: async (name) => this.namesakes.get(name), ...facts });
    progress.finish([]);
  }

  /**
   * Nobody waits for versions with another name, and still less for whether they are namesakes. That is worth a question
   * only for the viewer's language: a film may have twenty names.
   */
  private async addOtherNames(): Promise<void> {
    const { indexed, isWanted, progress } = this.search;
    const doubtful = new Set<string>();
    const namesakes = async (name: string) => this.namesakes.get(name) ?? void doubtful.add(name);
    const facts = { ...(await this.facts()), namesakes };
    await this.addVersions(indexed, facts);
    const heard = progress.unsureNames(this.language);
    const asked = [...doubtful].filter((name) => heard.has(normalizeTitle(name)));
    if (asked.length === 0 || !isWanted()) return;
    for (const name of asked) this.namesakes.set(name, this.wanted.namesakes(name));
    await this.look(facts);
    progress.finish([]);
  }

  private async facts(): Promise<TitleFacts> {
    const [otherTitles, imdbId] = await Promise.all([this.wanted.otherTitles, this.wanted.imdbId]);
    return { otherTitles, imdbId };
  }

  private async readMore(
    sources: readonly ReachableSource[],
    facts: TitleFacts,
    language?: string,
  ): Promise<boolean> {
    const reads = sources.map(async (source) => this.wanted.readMore?.(source, facts, language));
    const { progress } = this.search;
    return (await this.waitWhile(() => !progress.isSure, Promise.all(reads), [])).includes(true);
  }

  /** Waits for nobody. Where namesakes matter they are asked for, since the next look needs them. */
  private async lookByTitleAlone(): Promise<void> {
    const doubtful = new Set<string>();
    await this.look({ ...TITLE_ALONE, namesakes: async (name) => void doubtful.add(name) });
    if (!this.search.progress.isSure) this.askForNamesakes(doubtful);
  }

  private askForNamesakes(names: Iterable<string>): void {
    for (const name of names) void this.findNamesakes(name);
  }

  private findNamesakes(name: string): Promise<Namesakes> {
    const found = this.namesakes.get(name) ?? this.waitForNamesakes(name);
    this.namesakes.set(name, found);
    return found;
  }

  private async waitForNamesakes(name: string): Promise<Namesakes> {
    const { beginAnew, tmdbPatience } = this.search;
    const answer: Promise<Namesakes | undefined> = this.wanted.namesakes(name);
    const startTimer = tmdbPatience.timerFor('search');
    const found = await this.waitWhile(() => false, answer, undefined, startTimer);
    // Late, too, it may tell what plays, or that people should choose.
    if (!found) void answer.then((late) => late?.areKnown && beginAnew());
    return found ?? UNKNOWN_NAMESAKES;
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

  private async look(facts: TitleFacts): Promise<void> {
    this.search.progress.addIndexed(await this.findCandidates(facts));
    this.holdBackForeign();
  }

  private async findCandidates(facts: TitleFacts): Promise<StreamCandidate[]> {
    const { indexed } = this.search;
    const matches = await this.wanted.findMatches(facts);
    for (const { entry, matchKind } of matches) {
      if (matchKind !== 'tmdbExact') continue;
      this.numberedNames.add(entry.normalizedSeriesTitle ?? entry.normalizedTitle);
    }
    const candidates = matches
      .filter(({ confidence }) => confidence >= MIN_CONFIDENCE)
      .map(async (match) => {
        const source = indexed.find(({ id }) => id === match.entry.sourceId);
        return source && buildIndexCandidate({ ...this.search, source }, match);
      });
    const found = (await Promise.all(candidates)).filter((candidate) => candidate !== undefined);
    return withLikelyLanguages(found);
  }
}

function isPanel({ type }: ReachableSource): boolean {
  return type === SourceKind.xtream;
}
