import type { EpgChannelRef } from '../epg_channel_ref.ts';
import { type GuideChannel, guideChannelId } from './guide_channel.ts';
import { normalizeStationName, stripGuideNameTokens } from './normalize_guide_name.ts';
import type { StoredGuide } from './stored_guide.ts';

/**
 * The channels with programmes that may be this live channel, the likeliest first: how one is found
 * counts before the order of the guides.
 */
export function* resolveGuideCandidates(
  channel: EpgChannelRef,
  guides: readonly StoredGuide[],
): Generator<GuideChannel, void> {
  const seen = new Set<string>();
  for (const { guide, channelKey } of findCandidates(channel, guides)) {
    const found = { guideId: guide.id, channelKey };
    const id = guideChannelId(found);
    if (!guide.filledChannels.has(channelKey) || seen.has(id)) continue;
    seen.add(id);
    yield found;
  }
}

interface Candidate {
  readonly guide: StoredGuide;
  readonly channelKey: string;
}

function* findCandidates(
  channel: EpgChannelRef,
  allGuides: readonly StoredGuide[],
): Generator<Candidate, void> {
  const { name, sourceId, epgChannelId = '', epgChannelName = '' } = channel;
  const guides = allGuides.filter((guide) => [undefined, sourceId].includes(guide.sourceId));
  for (const guide of guides) yield { guide, channelKey: epgChannelId.trim() };

  const names = new Map(
    [epgChannelName, name].map((written) => [normalizeStationName(written), written]),
  );
  names.delete('');
  for (const guide of guides) {
    for (const each of names.keys()) {
      yield* firstFilled(guide, guide.index.findByName(each, channel));
    }
  }

  const variants = new Map(
    [...names].flatMap(([each, written]) => [
      [each, written],
      [stripGuideNameTokens(each), written],
    ]),
  );
  variants.delete('');
  for (const guide of guides) {
    yield* firstFilled(guide, guide.index.findSimilar(variants, channel));
  }
}

/** Guides often list a channel twice, once without programmes. */
function firstFilled(guide: StoredGuide, channelKeys: readonly string[]): readonly Candidate[] {
  const channelKey = channelKeys.find((key) => guide.filledChannels.has(key));
  return channelKey === undefined ? [] : [{ guide, channelKey }];
}
