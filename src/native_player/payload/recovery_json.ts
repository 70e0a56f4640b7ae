/*
 * Turns a playback request into the plain data that a native player stores beside its result, or
 * into null for live playback and for a request without an identity. Identity and snapshot are
 * copied member by member, so a new member of either type is left out until it is named here.
 */
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { PlainData } from '../../platform/host/plain_data.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import type { ContentSnapshot } from '../../watch_state/content_snapshot.ts';

/** What a native player keeps, so that the place in a film can be saved when the app is gone. */
export function recoveryJson(request: PlaybackRequest) {
  const { identity, isLive, mediaInfo, title, sourceId, sourceName, candidateId } = request;
  if (isLive || !identity) return null;
  return {
    identity: identityJson(identity),
    snapshot: mediaInfo && snapshotJson(mediaInfo),
    title,
    sourceId: sourceId ?? null,
    sourceName: sourceName ?? null,
    candidateId: candidateId ?? null,
  } satisfies PlainData;
}

function identityJson(identity: ContentIdentity) {
  const { provider, mediaType, contentId, seasonNumber = null, episodeNumber = null } = identity;
  return { provider, mediaType, contentId, seasonNumber, episodeNumber };
}

function snapshotJson(snapshot: ContentSnapshot) {
  const { title, provider, mediaType } = snapshot;
  // These defaults replace undefined alone, and a rating of 0 stays 0. With null in its place each
  // member stays in the object when it is written as JSON, where undefined would drop it.
  const { overview = null, poster = null, backdrop = null, rating = null, year = null } = snapshot;
  return { title, provider, mediaType, overview, poster, backdrop, rating, year };
}
