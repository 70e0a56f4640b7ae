/*
 * Builds the short texts by which a native player names the episode that plays and announces the
 * next one. Both start with the same label of season and number, and both prefer what a request
 * already carries to a search for the episode.
 */
import { findEpisode, isNumberedEpisode } from '../../catalog/episodes/episode_lookup.ts';
import { lastEpisodeOf } from '../../catalog/episodes/listed_episode.ts';
import { resolveNextEpisodeFor } from '../../catalog/episodes/resolve_episode.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { upNextCardInfo } from '../../player/scaffold/episodes/up_next_card_info.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import type { NativeUpNextInfo } from '../protocol/native_player_session.ts';

/** "S2 E5 · The Lamp"; none for anything but an episode. */
export async function episodeSubtitleLine(
  providers: Reader,
  { identity, episodeTitle }: PlaybackRequest,
): Promise<string | undefined> {
  if (!identity || !isNumberedEpisode(identity)) return undefined;
  // A blank title counts as none and makes the episode be looked up. If that gives no name either,
  // the line is the label alone, such as "S2 E5".
  const title = episodeTitle?.trim() || (await findEpisode(providers, identity))?.name.trim();
  return [episodeLabel(identity), title].filter(Boolean).join(' · ');
}

/** What announces the episode after the one that plays, if there is one; surely so once it was found. */
export async function nativeUpNextInfo(
  providers: Reader,
  request: PlaybackRequest,
  found?: PlaybackRequest,
): Promise<NativeUpNextInfo | undefined> {
  const { identity } = request;
  // The next episode is resolved already, so its own request has the texts and nothing is looked
  // up.
  if (found?.identity) {
    const { identity: next, episodeTitle: title, episodeStillUrl: stillUrl } = found;
    return { label: episodeLabel(next), title, stillUrl };
  }
  // Without an identity no next episode can be resolved; the card's info is made from the request
  // alone, and no label means no announcement.
  if (!identity) {
    const { label, title, imageUrl: stillUrl } = upNextCardInfo({ request });
    return label === undefined ? undefined : { label, title, stillUrl };
  }
  if (!isNumberedEpisode(identity)) return undefined;
  const next = await resolveNextEpisodeFor(providers, lastEpisodeOf(request, identity));
  if (!next) return undefined;
  // The next episode may be known by its numbers only. Then title and still are undefined, and the
  // label announces it alone.
  const { name, stillUrl } = next.episode ?? {};
  return { label: episodeLabel(next), title: name, stillUrl };
}

function episodeLabel({
  seasonNumber,
  episodeNumber,
}: Pick<ContentIdentity, 'seasonNumber' | 'episodeNumber'>): string {
  return `S${seasonNumber} E${episodeNumber}`;
}
