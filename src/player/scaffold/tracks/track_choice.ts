import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import type { MediaTrack } from '../../../platform/media/media_state.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';
import { NO_TRACK, preferredAudioTrack, preferredSubtitleTrack } from './choose_tracks.ts';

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

  /** For the engine's own first choice, so that none flash up that nobody wants. */
  get firstSubtitles(): string {
    const isOff = this.player.inputs.subtitleMode === 'off';
    return this.remembered.subtitle ?? (isOff ? NO_TRACK : 'auto');
  }

  begin({ keepsChoices }: { keepsChoices: boolean }): void {
    if (!keepsChoices) this.remembered = {};
    this.chosen = {};
    this.asked = {};
    this.player.show({ hasChosenAudio: false });
  }

  onTracksChanged(): void {
    const { view, engine } = this.player;
    if (view.isAudioOnly && engine.state.tracks.video.length > 0) {
      this.player.show({ isAudioOnly: false });
    }
    // An engine that is given another sound before its first picture may never show one, and a
    // channel loads its beginning anew.
    if (!this.player.opening.hasStarted || engine.state.buffering) return;
    for (const kind of KINDS) this.restore(kind);
    // With another sound come other subtitles, so they wait for it.
    if (!this.chooseAudioAutomatically()) this.chooseSubtitleAutomatically();
  }

  selectAudioTrack(id: string): void {
    this.choose('audio', id);
    this.player.controls.revealControls('pointerActivity');
  }

  selectSubtitleTrack(id: string): void {
    this.choose('subtitle', id);
    this.player.controls.revealControls('pointerActivity');
  }

  private restore(kind: ChosenKind): void {
    const id = this.remembered[kind];
    if (id === undefined || this.chosen[kind] !== undefined) return;
    const isThere = this.tracksOf(kind).some((track) => track.id === id);
    if (isThere || (id === NO_TRACK && this.tracksOf(kind).length > 0)) this.choose(kind, id);
  }

  private choose(kind: ChosenKind, id: string): void {
    this.chosen[kind] = id;
    this.remembered[kind] = id;
    if (kind === 'audio') this.player.show({ hasChosenAudio: true });
    this.select(kind, id);
  }

  /** True when another track will play. */
  private chooseAudioAutomatically(): boolean {
    if (this.chosen.audio !== undefined) return false;
    const id = preferredAudioTrack(this.tracksOf('audio'), this.player.inputs);
    return id !== undefined && this.selectOnce('audio', id);
  }

  private chooseSubtitleAutomatically(): void {
    if (this.chosen.subtitle !== undefined) return;
    const audio = this.tracksOf('audio').find((track) => track.isSelected);
    const id = preferredSubtitleTrack(this.tracksOf('subtitle'), audio, this.player.inputs);
    if (id !== undefined) this.selectOnce('subtitle', id);
  }

  private selectOnce(kind: ChosenKind, id: string): boolean {
    const selected = this.tracksOf(kind).find((track) => track.isSelected)?.id ?? NO_TRACK;
    const isNew = id !== selected && this.asked[kind] !== id;
    this.asked[kind] = id;
    if (isNew) this.select(kind, id);
    return isNew;
  }

  private select(kind: ChosenKind, id: string): void {
    reportFailureUnawaited(this.player.engine.selectTrack(kind, id), 'player_select_track');
  }

  private tracksOf(kind: ChosenKind): readonly MediaTrack[] {
    return this.player.engine.state.tracks[kind];
  }
}
