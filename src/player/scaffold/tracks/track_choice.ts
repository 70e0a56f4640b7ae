import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import type { MediaTrack } from '../../../platform/media/media_state.ts';
import { fetchListedSubtitles } from '../../engine/fetch_listed_subtitles.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';
import {
  isSameSound,
  NO_TRACK,
  preferredAudioTrack,
  preferredSubtitleTrack,
} from './choose_tracks.ts';

type ChosenKind = 'audio' | 'subtitle';
/** They hold for one stream only. */
export type TrackIds = Partial<Record<ChosenKind, string>>;

const KINDS: readonly ChosenKind[] = ['audio', 'subtitle'];

/** What is heard and read: as the settings say, until the viewer chooses. */
export class TrackChoice {
  /** The viewer's choices; a stream that is opened anew keeps them. */
  remembered: TrackIds = {};
  private chosen: TrackIds = {};
  /** Asked once each: an engine that can't play a track gives it back at once. */
  private asked: TrackIds = {};

  constructor(private readonly player: PlayerScaffoldState) {}

  begin({ keepsChoices }: { keepsChoices: boolean }): void {
    if (!keepsChoices) this.remembered = {};
    this.chosen = {};
    this.asked = {};
    this.player.show({ hasChosenAudio: false });
  }

  /**
   * The engine's options for what plays from the first moment: another sound afterwards would interrupt it,
   * and have a film of parts load anew.
   */
  chooseFirst(): Readonly<Record<string, string>> {
    for (const kind of KINDS) {
      const id = this.recall(kind);
      if (id !== undefined) this.keep(kind, id);
    }
    const { inputs, engine } = this.player;
    const sounds = this.tracksOf('audio');
    const audio =
      sounds.find(({ id }) => id === this.chosen.audio) ?? preferredAudioTrack(sounds, inputs);
    const subtitle =
      this.chosen.subtitle ?? preferredSubtitleTrack(this.tracksOf('subtitle'), audio, inputs);
    // Not before: the engine can't play them from the first moment.
    if (engine.state.hasParts) void this.offerListed();
    const hasQualities =
      engine.state.hasParts &&
      this.chosen.audio === undefined &&
      sounds.some((other) => audio && other !== audio && isSameSound(other, audio));
    // The one that it finds may be the film's description.
    this.asked = { audio: hasQualities ? undefined : audio?.id, subtitle };
    return {
      // Of several qualities the engine finds the best.
      ...(hasQualities ? { alang: audio?.language ?? '' } : { aid: audio?.id ?? 'auto' }),
      sid: subtitle ?? 'auto',
    };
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
    if (!this.player.opening.hasStarted || engine.state.buffering) return;
    for (const kind of KINDS) {
      const id = this.recall(kind);
      if (id !== undefined) this.choose(kind, id);
    }
    // With another sound come other subtitles, so they wait for it.
    if (!this.chooseAudioAutomatically()) this.chooseSubtitleAutomatically();
  }

  selectAudioTrack(id: string): void {
    const { player } = this;
    if (player.request.isLive) {
      // What a channel has loaded is without its other sounds: it would be silent, and then stand still for as long.
      const isHeard = id === this.selected('audio') || id === this.remembered.audio;
      this.keep('audio', id);
      if (!isHeard) {
        const opened = player.openPlayback({ keepsTracks: true, staysPaused: true });
        reportFailureUnawaited(opened, 'player_select_track');
      }
    } else {
      this.choose('audio', id);
    }
    player.controls.revealControls();
  }

  selectSubtitleTrack(id: string): void {
    this.choose('subtitle', id);
    this.player.controls.revealControls();
  }

  /** The viewer's choice from before, if it's there and not made yet. */
  private recall(kind: ChosenKind): string | undefined {
    const id = this.remembered[kind];
    if (id === undefined || this.chosen[kind] !== undefined) return undefined;
    const tracks = this.tracksOf(kind);
    const isThere = id === NO_TRACK ? tracks.length > 0 : tracks.some((track) => track.id === id);
    return isThere ? id : undefined;
  }

  private choose(kind: ChosenKind, id: string): void {
    this.keep(kind, id);
    this.select(kind, id);
  }

  private keep(kind: ChosenKind, id: string): void {
    this.chosen[kind] = id;
    this.remembered[kind] = id;
    if (kind === 'audio') this.player.show({ hasChosenAudio: true });
  }

  /** True when another track will play. */
  private chooseAudioAutomatically(): boolean {
    if (this.chosen.audio !== undefined) return false;
    const track = preferredAudioTrack(this.tracksOf('audio'), this.player.inputs);
    return track !== undefined && this.selectOnce('audio', track.id);
  }

  private chooseSubtitleAutomatically(): void {
    if (this.chosen.subtitle !== undefined) return;
    const audio = this.tracksOf('audio').find((track) => track.isSelected);
    const subtitles = this.tracksOf('subtitle');
    const id =
      preferredSubtitleTrack(subtitles, audio, this.player.inputs) ??
      subtitles.find(({ isSelected }) => isSelected)?.id ??
      // The engine shows those of the film by itself, but not the listed ones.
      subtitles.find(({ isDefault }) => isDefault)?.id;
    if (id !== undefined) this.selectOnce('subtitle', id);
  }

  private selectOnce(kind: ChosenKind, id: string): boolean {
    const isNew = id !== this.selected(kind) && this.asked[kind] !== id;
    this.asked[kind] = id;
    if (isNew) this.select(kind, id);
    return isNew;
  }

  private select(kind: ChosenKind, id: string): void {
    reportFailureUnawaited(this.player.engine.selectTrack(kind, id), 'player_select_track');
  }

  private selected(kind: ChosenKind): string {
    return this.tracksOf(kind).find((track) => track.isSelected)?.id ?? NO_TRACK;
  }

  private tracksOf(kind: ChosenKind): readonly MediaTrack[] {
    return this.player.engine.state.tracks[kind];
  }
}
