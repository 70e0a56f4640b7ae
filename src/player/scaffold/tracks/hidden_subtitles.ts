import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import type { MediaTrack } from '../../../platform/media/media_state.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';
import { likelySubtitleTrack, NO_TRACK } from './choose_tracks.ts';

/** What a channel loads though nobody reads it: chosen later, it can show at once. */
export class HiddenSubtitles {
  /** Asked for only once: an engine that can't play it gives it back at once. */
  private askedId: string | undefined;

  constructor(private readonly player: PlayerScaffoldState) {}

  begin(): void {
    this.askedId = undefined;
  }

  /** The engine's options for what begins without subtitles. */
  firstOptions(): Readonly<Record<string, string>> {
    this.askedId = this.likely?.id;
    return { 'sub-visibility': 'no', sid: this.askedId ?? NO_TRACK };
  }

  /** Some come late, like captions in the picture. */
  loadLate(): void {
    const { engine } = this.player;
    const id = this.likely?.id;
    const isLoaded = engine.state.tracks.subtitle.some((track) => track.isLoaded);
    if (isLoaded || id === undefined || id === this.askedId) return;
    this.askedId = id;
    reportFailureUnawaited(engine.selectTrack('subtitle', id), 'player_select_track');
  }

  /** None where each quality has its own: those of another one would come with all of its picture. */
  private get likely(): MediaTrack | undefined {
    const { hasParts, tracks } = this.player.engine.state;
    const { video, subtitle } = tracks;
    const haveOwn = hasParts && video.length > 1 && subtitle.length >= video.length;
    return haveOwn ? undefined : likelySubtitleTrack(subtitle, this.player.inputs);
  }
}
