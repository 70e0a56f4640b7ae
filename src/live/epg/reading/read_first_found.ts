import { type GuideChannel, guideChannelId } from '../matching/guide_channel.ts';

/** Each question brings its values, and SQLite takes so many. */
const ASKED_AT_ONCE = 400;

/** Answers by `guideChannelId`, and nothing for a channel that has nothing. */
type ReadChannels<Found> = (
  channels: readonly GuideChannel[],
) => Promise<ReadonlyMap<string, Found>>;

/** For each live channel what the first of its guide channels has that has anything. */
export async function readFirstFound<Found>(
  candidates: ReadonlyMap<string, readonly GuideChannel[]>,
  read: ReadChannels<Found>,
): Promise<ReadonlyMap<string, Found>> {
  const found = new Map<string, Found>();
  // Nearly all are found in the first round, so little is read in vain.
  for (let round = 0, open = [...candidates]; open.length > 0; round++) {
    const asked = open.flatMap(([channelId, { [round]: channel }]) =>
      channel ? [{ channelId, channel }] : [],
    );
    const answers = await readInSlices(
      asked.map(({ channel }) => channel),
      read,
    );
    for (const { channelId, channel } of asked) {
      const answer = answers.get(guideChannelId(channel));
      if (answer !== undefined) found.set(channelId, answer);
    }
    open = open.filter(([id, channels]) => !found.has(id) && channels.length > round + 1);
  }
  return found;
}

async function readInSlices<Found>(
  channels: readonly GuideChannel[],
  read: ReadChannels<Found>,
): Promise<ReadonlyMap<string, Found>> {
  const different = [...new Map(channels.map((each) => [guideChannelId(each), each])).values()];
  const answers = new Map<string, Found>();
  for (let start = 0; start < different.length; start += ASKED_AT_ONCE) {
    const slice = await read(different.slice(start, start + ASKED_AT_ONCE));
    for (const [id, answer] of slice) answers.set(id, answer);
  }
  return answers;
}
