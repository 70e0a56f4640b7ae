import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import type { MediaTrack, TrackKind } from '../../../platform/media/media_state.ts';
import { fetchListedSubtitles } from '../../engine/fetch_listed_subtitles.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';
import {
  isSameSound,
  NO_TRACK,
  preferredAudioTrack,
  preferredSubtitleTrack,
} from './choose_tracks.ts';
import type { Quality } from './fitting_picture.ts';
import { HiddenSubtitles } from './hidden_subtitles.ts';

/** In the picture; they come late, and always as the default. */
const CAPTIONS = 'eia_608';

type ChosenKind = 'audio' | 'subtitle';
/** They hold for one stream only. */
export type TrackIds = Partial<Record<ChosenKind, string>>;

/** What is heard and read: as the settings say, until the viewer chooses. */
export class TrackChoice {
  /** Not the viewer's choice, but what the line can carry. Holds for this stream until it fails. */
  quality: Quality | undefined;
  /** What was last wanted, and is asked for only once: an engine that can't play a track gives it back at once. */
  private asked: TrackIds = {};
  private readonly hiddenSubtitles: HiddenSubtitles;

  constructor(private readonly player: PlayerScaffoldState) {
    this.hiddenSubtitles = new HiddenSubtitles(player);
  }

  begin(): void {
    this.asked = {};
    this.hiddenSubtitles.begin();
  }

  /** Another stream has others. */
  forget(): void {
    this.leaveQuality();
    this.player.show({ chosenTracks: {} });
  }

  /**
   * The engine's options for what plays from the first moment: another sound afterwards would interrupt it,
   * and have a film of parts load anew.
   */
  chooseFirst(): Readonly<Record<string, string>> {
    const { quality } = this;
    const { engine } = this.player;
    const audio = this.wantedAudio();
    const subtitle = this.wantedSubtitle(audio);
    // Not before: the engine can't play them from the first moment.
    if (engine.state.hasParts) void this.offerListed();
    const hasQualities =
      engine.state.hasParts &&
      audio?.id !== this.chosenAudio &&
      this.tracksOf('audio').some((other) => audio && other !== audio && isSameSound(other, audio));
    // The one that it finds may be the film's description.
    this.asked = { audio: hasQualities ? undefined : audio?.id, subtitle };
    return {
      // Of several qualities the engine finds the best.
      ...(hasQualities ? { alang: audio?.language ?? '' } : { aid: audio?.id ?? 'auto' }),
      ...this.subtitleOptions(subtitle),
      ...(quality && { vid: quality.video }),
    };
  }

  private subtitleOptions(id: string | undefined): Readonly<Record<string, string>> {
    const tracks = this.tracksOf('subtitle');
    const areShown = id === undefined ? tracks.some(({ isDefault }) => isDefault) : id !== NO_TRACK;
    const mayHide = this.player.request.isLive && !areShown;
    return mayHide ? this.hiddenSubtitles.firstOptions() : { sid: id ?? 'auto' };
  }

  /** The engine itself would read all of them before it opens a film, and lose them at each way back. */
  private async offerListed(): Promise<void> {
    const { engine, inputs, request } = this.player;
    // Those of a channel never end.
    if (request.isLive) return;
    const { opening } = engine;
    const isPlaying = (): boolean => this.player.isCurrent(opening);
    const listed = await fetchListedSubtitles(inputs.host.http, request, isPlaying);
    if (isPlaying()) engine.offerSubtitles(listed);
  }

  onTracksChanged(): void {
    const { view, engine } = this.player;
    if (view.isAudioOnly && engine.state.tracks.video.length > 0) {
      this.player.show({ isAudioOnly: false });
    }
    // An engine that is given another sound before its first picture may never show one, and a
    // channel loads its beginning anew.
    if (!this.player.openingWatch.hasStarted || engine.state.buffering) return;
    const audio = this.wantedAudio();
    // With another sound come other subtitles, so they wait for it.
    if (audio && this.selectOnce('audio', audio.id)) return;
    const { isLive } = this.player.request;
    const shown = this.wantedSubtitle(this.selected('audio')) ?? this.selected('subtitle')?.id;
    // The engine shows those of the film by itself, but not the listed ones.
    const listed = isLive
      ? undefined
      : this.tracksOf('subtitle').find(({ isDefault, codec }) => isDefault && codec !== CAPTIONS);
    const subtitle = shown ?? listed?.id ?? NO_TRACK;
    this.selectOnce('subtitle', subtitle);
    if (isLive && subtitle === NO_TRACK) this.hiddenSubtitles.loadLate();
  }

  selectAudioTrack(id: string): void {
    const { player, quality } = this;
    const isHeard = id === this.selected('audio')?.id || id === this.chosenAudio;
    this.remember('audio', id);
    if (quality) this.quality = { ...quality, audio: id };
    if (!player.request.isLive) this.select('audio', id);
    else if (!isHeard) this.openAnew();
    player.controls.revealControls();
  }

  selectQuality(quality: Quality): void {
    const { video, audio } = quality;
    this.quality = quality;
    this.asked.audio = audio;
    if (this.player.request.isLive) {
      this.openAnew();
      return;
    }
    this.select('video', video);
    if (audio !== undefined) this.select('audio', audio);
  }

  /** It may be what fails: the next opening begins with the best one. */
  leaveQuality(): void {
    this.quality = undefined;
  }

  selectSubtitleTrack(id: string): void {
    const { player } = this;
    const isLoaded = this.tracksOf('subtitle').some((track) => track.id === id && track.isLoaded);
    const canShow = id === NO_TRACK || isLoaded || id === player.view.chosenTracks.subtitle;
    this.remember('subtitle', id);
    if (player.request.isLive && !canShow) this.openAnew();
    else this.select('subtitle', id);
    player.controls.revealControls();
  }

  /**
   * What a channel has loaded is without its other tracks. Subtitles would come only after it; with another sound
   * it would be silent, and then stand still for as long.
   */
  private openAnew(): void {
    this.letRun(this.player.openPlayback({ staysPaused: true }));
  }

  private remember(kind: ChosenKind, id: string): void {
    const { player } = this;
    this.asked[kind] = id;
    player.show({ chosenTracks: { ...player.view.chosenTracks, [kind]: id } });
  }

  private get chosenAudio(): string | undefined {
    return this.quality?.audio ?? this.player.view.chosenTracks.audio;
  }

  /** As the viewer has chosen, if this stream has it. */
  private wantedAudio(): MediaTrack | undefined {
    const { inputs } = this.player;
    const tracks = this.tracksOf('audio');
    const chosen = tracks.find(({ id }) => id === this.chosenAudio);
    return chosen ?? preferredAudioTrack(tracks, inputs);
  }

  private wantedSubtitle(audio: MediaTrack | undefined): string | undefined {
    const { inputs, view } = this.player;
    const tracks = this.tracksOf('subtitle');
    const { subtitle: chosen } = view.chosenTracks;
    const isThere = chosen === NO_TRACK || tracks.some(({ id }) => id === chosen);
    return isThere ? chosen : preferredSubtitleTrack(tracks, audio, inputs);
  }

  /** True when another track will play. */
  private selectOnce(kind: ChosenKind, id: string): boolean {
    const selectedId = this.selected(kind)?.id ?? NO_TRACK;
    const isNew = id !== selectedId && id !== this.asked[kind];
    this.asked[kind] = id;
    if (isNew) this.select(kind, id);
    return isNew;
  }

  private select(kind: TrackKind, id: string): void {
    const { engine, request } = this.player;
    const canHide = kind === 'subtitle' && request.isLive;
    const isHidden = canHide && id === NO_TRACK;
    if (!isHidden) this.letRun(engine.selectTrack(kind, id));
    if (canHide) this.letRun(engine.showSubtitles(!isHidden));
  }

  private letRun(work: Promise<void>): void {
    reportFailureUnawaited(work, 'player_select_track');
  }

  private selected(kind: ChosenKind): MediaTrack | undefined {
    return this.tracksOf(kind).find(({ isSelected }) => isSelected);
  }

  private tracksOf(kind: TrackKind): readonly MediaTrack[] {
    return this.player.engine.state.tracks[kind];
  }
}
