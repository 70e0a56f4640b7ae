import type { MediaHindrance, MediaNews, MediaOpening } from '../../src/platform/host/media.ts';
import type { PlainData } from '../../src/platform/host/plain_data.ts';
import { DiskCache } from './disk_cache.ts';
import { DropWatch } from './drop_watch.ts';
import { FailureWatch } from './failure_watch.ts';
import { FilmPlace } from './film_place.ts';
import {
  MpvEventId,
  readEndedEntry,
  readHook,
  readLoadedEntry,
  readLogLine,
  readProperty,
  readStartedEntry,
  type Libmpv,
  type MpvEvent,
  type Pointer,
} from './libmpv.ts';
import { MpvCore } from './mpv_core.ts';
import { otherFilterFor, turnFor } from './picture_filters.ts';
import { RefusalWatch } from './refusal_watch.ts';
import { Throttle } from './throttle.ts';

const OPTIONS = {
  vo: 'libmpv',
  idle: 'yes',
  // Keeps the last picture at the end, and a way back from there.
  'keep-open': 'yes',
  'keep-open-pause': 'no',
  // Where it has to draw a quarter turn itself, libmpv ends the whole process.
  'video-rotate': 'no',
  // A film with sound also plays where there is no sound card.
  'audio-fallback-to-null': 'yes',
  // Left to itself libmpv also tries JACK, where it waits for ever once a program died while it asked.
  ...(process.platform === 'linux' && { ao: 'pipewire,pulse,alsa' }),
  // Else a failed opening starts another program with the address on its command line.
  ytdl: 'no',
  // A film on disk would else be fetched as fast as its server can.
  'cache-secs': '600',
  config: 'no',
  'load-scripts': 'no',
  'load-stats-overlay': 'no',
  'load-osd-console': 'no',
  'load-auto-profiles': 'no',
  osc: 'no',
  'osd-level': '0',
  'input-default-bindings': 'no',
  'resume-playback': 'no',
  'audio-client-name': 'Orvy',
  // Where many channels have their subtitles.
  'teletext-page': '888',
};

/** Else they would hold for the next film too when they change. */
const FRESH_OPTIONS = {
  vid: 'auto',
  aid: 'auto',
  sid: 'auto',
  'sub-visibility': 'yes',
  alang: '',
};

const OBSERVED = [
  // First, because they tell what the length is worth.
  'file-format',
  'file-size',
  'time-pos',
  'duration',
  'demuxer-cache-time',
  'pause',
  'paused-for-cache',
  'seeking',
  'eof-reached',
  // Before the tracks, or hidden subtitles would seem to show for a moment.
  'sub-visibility',
  'track-list',
  'video-params',
  'video-out-params',
];

/** Before libmpv opens an address. */
const ON_LOAD = 'on_load';

/** While one of them holds, people look at a picture that stands still. */
const WAITS = new Set(['seeking', 'paused-for-cache']);

/** These change with every picture; nobody looks that often. */
const FREQUENT = new Set(['time-pos', 'demuxer-cache-time']);
const FREQUENT_EVERY_MS = 100;

/** Films are often a little shorter than they say. */
const EARLY_END_SECONDS = 5;

const FORMAT_ERRORS = new Set([-16, -17, -18]);

/** Openings of one libmpv core, and what it tells of them. */
export class MpvPlayer {
  readonly core: MpvCore;
  private opening = 0;
  private mayListServers = false;
  /** The opening itself, or the last server that it lists. */
  private lastEntry = 0;
  private place = new FilmPlace();
  private failures = this.watchFailures();
  private readonly refusals = new RefusalWatch((hindrance) => this.tellHindered(hindrance));
  private readonly drops: DropWatch;
  private readonly disk: DiskCache;
  private mayUseDisk = false;
  private turn: string | undefined;
  private isAtEnd = false;
  private waitingLoad: number | bigint | undefined;
  /** The opening whose tracks are still to be chosen. */
  private toChoose: number | undefined;
  private waitingChoice: number | bigint | undefined;
  private readonly openingOfEntry = new Map<number, MediaOpening>();
  private readonly frequent = new Throttle<string, PlainData>(FREQUENT_EVERY_MS, (name, value) =>
    this.tell(this.opening, { kind: 'property', name, value }),
  );
  private optionsPlace: Promise<number> | undefined;
  /**
   * libmpv adds subtitles beside all else that it is told: they would show though none were chosen meanwhile,
   * and the next film might never begin.
   */
  private addition: Promise<unknown> = Promise.resolve();

  constructor(
    libmpv: Libmpv,
    temporaryFolder: string,
    private readonly tell: (opening: number, news: MediaNews) => void,
  ) {
    this.disk = new DiskCache(temporaryFolder, () => this.tellHindered('DISK_FULL'));
    // The option has two names, by version.
    const folders = { 'cache-dir': temporaryFolder, 'demuxer-cache-dir': temporaryFolder };
    this.core = new MpvCore(
      libmpv,
      { ...OPTIONS, ...folders },
      {
        onEvent: (event) => this.hear(event),
        onCaughtUp: () => this.catchUp(),
      },
    );
    this.drops = new DropWatch(this.core);
    // All pages with subtitles; older versions refuse it, and keep to one page.
    this.core.setProperty('teletext-page', '0').catch(() => undefined);
    libmpv.addHook(this.core.handle, 0, ON_LOAD, 0);
    libmpv.addHook(this.core.handle, 0, 'on_preloaded', 0);
  }

  async open(opening: MediaOpening): Promise<void> {
    const { url, headers = {}, startMs, paused = false, choosesTracks = false } = opening;
    const options = {
      ...FRESH_OPTIONS,
      vf: this.drops.filter,
      start: startMs ? `${startMs / 1000}` : 'none',
      ...opening.options,
      // Its size has to be known first.
      'cache-on-disk': 'no',
    };
    this.waitForChoice(choosesTracks ? opening.number : undefined);
    const load = ['loadfile', url, 'replace', '0'].slice(0, await this.placeOfOptions());
    await this.addition;
    // Sent at once, so that nothing of another opening comes in between.
    await Promise.all([
      this.core.command(['change-list', 'http-header-fields', 'clr', '']),
      ...Object.entries(headers).map(([name, value]) =>
        // Added one by one: a whole list would be split at commas.
        this.core.command(['change-list', 'http-header-fields', 'append', header(name, value)]),
      ),
      this.core.command([...load, optionList(options)], ({ data }) => {
        const entry = data === null ? undefined : readLoadedEntry(data);
        if (entry !== undefined) this.openingOfEntry.set(entry, opening);
      }),
      this.core.setProperty('pause', paused ? 'yes' : 'no'),
    ]);
  }

  async chooseTracks(opening: number, options: Readonly<Record<string, string>>): Promise<void> {
    if (opening !== this.toChoose) return;
    const chosen = Object.entries(options).map(([name, value]) =>
      this.core.setProperty(name, value),
    );
    // A track that isn't there leaves the choice to libmpv.
    await Promise.allSettled(chosen);
    if (opening === this.toChoose) this.waitForChoice(undefined);
  }

  async command(words: readonly string[]): Promise<void> {
    const [name, seconds, kind = ''] = words;
    if (name === 'stop') this.waitForChoice(undefined);
    const done = this.addition.then(() =>
      this.core.command(words, () => {
        if (name !== 'seek' || !kind.startsWith('absolute')) return;
        this.isAtEnd = false;
        this.place.send(Number(seconds));
        this.refusals.begin();
      }),
    );
    if (name === 'sub-add') this.addition = done.catch(() => undefined);
    await done;
  }

  /** Newer versions have one more argument before the options. */
  private placeOfOptions(): Promise<number> {
    this.optionsPlace ??= this.core.getProperty('command-list').then((text) => {
      const commands = JSON.parse(text ?? '[]') as { name: string; args: { name: string }[] }[];
      const load = commands.find((command) => command.name === 'loadfile');
      return 1 + (load?.args.findIndex((argument) => argument.name === 'options') ?? 2);
    });
    return this.optionsPlace;
  }

  private hear({ event_id: id, data, reply_userdata: mark }: MpvEvent): void {
    if (data === null) return;
    if (id === MpvEventId.startFile) this.start(readStartedEntry(data));
    if (id === MpvEventId.hook) this.hearHook(data);
    if (id === MpvEventId.endFile) this.end(data);
    if (id === MpvEventId.logMessage) this.hearLog(data);
    if (id === MpvEventId.propertyChange && Number(mark) === this.opening) this.hearProperty(data);
  }

  /**
   * libmpv tells of a new opening before it has said all of the last one. Until then the new one waits,
   * else the reason of one failure would be told for the other.
   */
  private catchUp(): void {
    this.failures.caughtUp();
    if (this.waitingLoad === undefined) return;
    this.failures.forget();
    this.refusals.begin();
    this.goOnLoading(this.waitingLoad);
    this.waitingLoad = undefined;
  }

  private hearHook(data: Pointer): void {
    const { name, id } = readHook(data);
    if (name === ON_LOAD) this.waitingLoad = id;
    else void this.tellLoaded(id);
  }

  private async tellLoaded(hook: number | bigint): Promise<void> {
    const { opening } = this;
    const names = ['duration', 'file-format', 'track-list'];
    const texts = await Promise.all(names.map((name) => this.core.getProperty(name)));
    // Once anything plays, libmpv may tell the length of what is loaded in its place.
    const [length = null, format = null, tracks = null] = texts.map(readValue);
    const properties = { 'said-duration': length, 'file-format': format, 'track-list': tracks };
    this.tell(opening, { kind: 'loaded', properties });
    this.turn = turnFor(tracks);
    // A film that lies on its side is better than one that never begins.
    if (this.turn) await this.core.command(['vf', 'add', this.turn]).catch(() => undefined);
    // Nobody answers for an opening that was given up meanwhile.
    if (opening === this.toChoose) this.waitingChoice = hook;
    else this.goOnLoading(hook);
  }

  /** The one that waited so far goes on: libmpv can't even end it before. */
  private waitForChoice(opening: number | undefined): void {
    this.toChoose = opening;
    if (this.waitingChoice !== undefined) this.goOnLoading(this.waitingChoice);
    this.waitingChoice = undefined;
  }

  private goOnLoading(hook: number | bigint): void {
    // In another thread, since it waits for the core, which may be calling back into this one.
    this.core.libmpv.continueHook.async(this.core.handle, hook, (error: unknown) => {
      if (error) throw error;
    });
  }

  private start(entry: number): void {
    // A playlist puts its own entries in the place of the one that was opened.
    const loaded = this.openingOfEntry.get(entry);
    if (!loaded) return;
    const { number: opening, startMs = 0, options, mayListServers = false } = loaded;
    this.place = new FilmPlace(startMs / 1000);
    this.isAtEnd = false;
    this.mayUseDisk = options?.['cache-on-disk'] === 'yes';
    this.disk.end();
    this.refusals.reset();
    this.failures.finish();
    this.frequent.clear();
    this.core.unobserve(this.opening);
    this.opening = opening;
    this.mayListServers = mayListServers;
    this.lastEntry = entry;
    this.failures = this.watchFailures();
    for (const [known, { number }] of this.openingOfEntry) {
      if (number < opening) this.openingOfEntry.delete(known);
    }
    this.core.observe(opening, OBSERVED);
  }

  private end(data: Pointer): void {
    const { entry, error, lastListed } = readEndedEntry(data);
    // The next server may play.
    if (this.mayListServers && entry !== this.lastEntry) return;
    if (lastListed !== undefined) this.lastEntry = lastListed;
    if (error === undefined) return;
    // Another server may have played before.
    const code = this.mayListServers && this.place.hasPlayed ? 'BROKEN_OFF' : 'OPEN_FAILED';
    this.failures.fail(FORMAT_ERRORS.has(error) ? 'NO_MEDIA' : code);
  }

  private hearLog(data: Pointer): void {
    const { prefix, level, text } = readLogLine(data);
    if (level !== 'fatal' && level !== 'error' && level !== 'warn') return;
    const line = { prefix, level, text: text.trimEnd() } as const;
    this.failures.heard(line);
    this.refusals.heard(line);
    this.tell(this.opening, { kind: 'log', ...line });
  }

  private hearProperty(data: Pointer): void {
    const { name, text } = readProperty(data);
    const value = readValue(text);
    if (name === 'video-params') this.changeFilter(value);
    if (name === 'file-size' && typeof value === 'number') void this.moveToDisk(value);
    if (WAITS.has(name)) this.refusals.wait(name, value === true);
    if (name === 'time-pos' && typeof value === 'number') {
      void this.drops.reach(value);
      // The last picture, told late: it lies before the place that the film was sent to.
      if (this.isAtEnd && value < this.place.seconds) return;
      if (!this.place.reach(value)) {
        this.refusals.landedElsewhere();
        return;
      }
    }
    if (FREQUENT.has(name)) {
      this.frequent.set(name, value);
      return;
    }
    if (name === 'pause' && value === false) void this.lookForEnd(this.opening);
    if (name === 'eof-reached') {
      if (value === true && this.isAtEnd) return;
      this.isAtEnd = value === true;
      if (this.isAtEnd) {
        void this.finish(this.opening);
        return;
      }
    }
    this.tell(this.opening, { kind: 'property', name, value });
  }

  /** A film without a known size stays in memory, which has a limit. */
  private async moveToDisk(size: number): Promise<void> {
    if (!this.mayUseDisk) return;
    this.mayUseDisk = false;
    const { opening } = this;
    const hasRoom = !(await this.hasParts()) && (await this.disk.hasRoomFor(size));
    if (!hasRoom || opening !== this.opening) return;
    this.disk.watch();
    await this.core.setProperty('cache-on-disk', 'yes');
  }

  /** Then its size is only that of the list of them. */
  private async hasParts(): Promise<boolean> {
    return (await this.core.getProperty('file-format')) === 'hls';
  }

  private tellHindered(hindrance: MediaHindrance): void {
    // The place is part of the news.
    this.frequent.flush();
    this.tell(this.opening, { kind: 'hindered', hindrance });
  }

  private changeFilter(parameters: PlainData): void {
    const filter = otherFilterFor(parameters);
    if (filter === undefined) return;
    const filters = [filter, this.turn].filter(Boolean).join(',');
    this.core.setProperty('vf', filters).catch(() => {
      // Without these filters an HDR film is too bright, which is better than none.
    });
  }

  /** libmpv tells nobody of an end that it comes to while paused, but a new observer hears of it. */
  private async lookForEnd(opening: number): Promise<void> {
    const isAtEnd = (await this.core.getProperty('eof-reached')) === 'yes';
    if (!isAtEnd || this.isAtEnd || opening !== this.opening) return;
    this.core.observe(opening, ['eof-reached']);
  }

  /** libmpv takes a lost connection for the end of the film, and a refused seek too. */
  private async finish(opening: number): Promise<void> {
    const early = await this.endedEarly();
    // Whoever was quick has gone back meanwhile.
    if (opening !== this.opening || !this.isAtEnd) return;
    this.frequent.flush();
    if (early) {
      // Where it was sent, and not the last picture before that.
      this.tell(opening, { kind: 'property', name: 'time-pos', value: this.place.seconds });
      this.failures.fail('BROKEN_OFF');
      this.failures.finish();
    }
    this.tell(opening, { kind: 'property', name: 'eof-reached', value: true });
  }

  private async endedEarly(): Promise<boolean> {
    const names = ['time-pos', 'duration', 'stream-pos', 'stream-end'];
    const texts = await Promise.all(names.map((name) => this.core.getProperty(name)));
    const [position = NaN, duration = NaN, read = NaN, size = NaN] = texts.map(Number);
    // What follows the last picture is its index, which takes no time to speak of. Asked for the rest of a film
    // that broke off, some servers send a notice, whose size counts as that of the film from then on.
    const unreadSeconds = (position * Math.abs(size - read)) / read;
    const isReadOut = (await this.hasParts())
      ? !this.refusals.hasLostParts
      : unreadSeconds < EARLY_END_SECONDS;
    const hasPlayedOn = this.place.hasPlayed && this.place.isNear(position);
    return this.place.seconds + EARLY_END_SECONDS < duration && !(hasPlayedOn && isReadOut);
  }

  private watchFailures(): FailureWatch {
    const opening = this.opening;
    return new FailureWatch((news) => this.tell(opening, news));
  }
}

function header(name: string, value: string): string {
  return `${name}: ${value}`.replaceAll(/[\r\n]+/g, ' ');
}

/** Values are led by their length, so that commas and quotes in them mean nothing. */
function optionList(options: Readonly<Record<string, string>>): string {
  return Object.entries(options)
    .map(([name, value]) => `${name}=%${Buffer.byteLength(value)}%${value}`)
    .join(',');
}

function readValue(text: string | undefined): PlainData {
  if (text === undefined) return null;
  if (text === 'yes' || text === 'no') return text === 'yes';
  try {
    return JSON.parse(text) as PlainData;
  } catch {
    return text; // Like "nan", for the length of some damaged files.
  }
}
