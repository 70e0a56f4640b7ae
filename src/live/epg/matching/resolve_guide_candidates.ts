/*
 * Finds the guide channels that a live channel can take programmes from, one at a time. Matches by
 * the channel's own guide id come first, then those by name, and the outer generator passes on the
 * ones that have programmes and haven't come before. As both are lazy, no name is looked up until
 * the caller has gone through the id matches.
 */
import { isSeparatorEntry } from '../../../titles/channels/separator_entry.ts';
import type { EpgChannelRef } from '../epg_channel_ref.ts';
import { type GuideChannel, guideChannelId } from './guide_channel.ts';
import type { FoundChannel } from './namesakes.ts';
import { namesOfLiveChannel } from './station_name.ts';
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
  // A guide without a source is asked for any channel, one with a source just for channels of that
  // source.
  const guides = allGuides.filter((guide) => [undefined, sourceId].includes(guide.sourceId));
  for (const guide of guides) yield { guide, channelKey: epgChannelId.trim() };

  if (isSeparatorEntry(name)) return;
  const names = [epgChannelName, name].filter(Boolean).flatMap(namesOfLiveChannel);
  // The sort is stable, so equally like channels stay in the order of their guides.
  yield* guides
    .flatMap((guide) => likeliest(guide, guide.index.find(names, channel)))
    .toSorted(byLikeness);
}

/** Guides often list a channel twice, once without programmes. */
function likeliest(
  guide: StoredGuide,
  found: readonly FoundChannel[],
): readonly (Candidate & FoundChannel)[] {
  // The empty listings have to go first: a likelier one without programmes would take the single
  // place and be dropped later.
  const filled = found.filter(({ channelKey }) => guide.filledChannels.has(channelKey));
  return filled
    .toSorted(byLikeness)
    .slice(0, 1)
    .map((each) => ({ guide, ...each }));
}

function byLikeness(one: FoundChannel, other: FoundChannel): number {
  return other.likeness - one.likeness;
}
