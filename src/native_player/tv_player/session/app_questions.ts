/*
 * Puts the player's questions to the app as named calls and has the loose answers read into typed
 * values. Each call passes one private gate, which first waits until the app has replied to a
 * ping; that wait is shared, so it happens once for the object. After end() the gate gives null in
 * place of an answer, and callers meet it as an ordinary "nothing found". A call that the app
 * rejects still rejects for whoever asked, because only pings have their failures caught.
 */
import { StreamOrigin } from '../../../catalog/candidates/stream_origin.ts';
import type { RenewStream } from '../../../catalog/discovery/renew_stream.ts';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import type { StartTimer } from '../../../core/environment/timer.ts';
import { Address } from '../../../platform/address/address.ts';
import type { PlainData } from '../../../platform/host/plain_data.ts';
import { isJsonObject, optionalText } from '../../../platform/json/json_object.ts';
import type { LiveChannelOsdInfo } from '../../../player/scaffold/live/live_channel_osd_info.ts';
import {
  type ChannelGroups,
  type ChannelGuide,
  type GuideProgramme,
  type ListedChannel,
  readChannels,
  readGroups,
  readGuide,
  readOsdInfo,
} from './channel_answers.ts';
import { type EpisodeOrder, readChannelRequest, readEpisodeOrder } from './stream_orders.ts';

/**
 * Counted from the moment a ping has been answered or has failed, so two pings are never under way
 * together.
 */
const NEXT_PING_MS = 50;

type CallApp = (method: string, argument: PlainData) => Promise<PlainData>;

interface EpisodeWish {
  /**
   * 1 asks for the episode that follows, -1 for the one before.
   */
  readonly direction: 1 | -1;
  /** The present episode counts as seen. */
  readonly isSeen: boolean;
  /**
   * In milliseconds, like the duration; it goes out as lastPositionMs.
   */
  readonly position: number;
  readonly duration?: number;
}

/** What the player asks the app. The app answers only a moment after it has launched the player. */
export class AppQuestions {
  /**
   * Goes from false to true once and is never reset. Both the ping loop and the gate read it.
   */
  private isOver = false;
  /**
   * The promise itself is kept, not a flag, so that questions asked during the wait join the same
   * ping loop.
   */
  private hasAnswered: Promise<void> | undefined;

  constructor(
    private readonly callApp: CallApp,
    private readonly startTimer: StartTimer,
  ) {}

  /** Nobody answers any more. */
  end(): void {
    // Questions still waiting for the app are released at the loop's next check and get null. A
    // call already handed to callApp is not cancelled here.
    this.isOver = true;
  }

  async adjacentChannel(direction: 1 | -1): Promise<PlaybackRequest | undefined> {
    return readChannelRequest(await this.ask('resolveAdjacent', { direction }));
  }

  async channelByNumber(number: number): Promise<PlaybackRequest | undefined> {
    return readChannelRequest(await this.ask('resolveByNumber', { number }));
  }

  /** None when it plays already. */
  async selectChannel(id: string, groupId?: string): Promise<PlaybackRequest | undefined> {
    return readChannelRequest(await this.ask('channelSelected', { id, groupId }));
  }

  async osdInfo(): Promise<LiveChannelOsdInfo | undefined> {
    return readOsdInfo(await this.ask('osdInfo'));
  }

  async groups(): Promise<ChannelGroups> {
    return readGroups(await this.ask('listChannelGroups'));
  }

  async channels(groupId: string): Promise<readonly ListedChannel[]> {
    return readChannels(await this.ask('listChannels', { groupId }));
  }

  async search(query: string): Promise<readonly ListedChannel[]> {
    return readChannels(await this.ask('searchChannels', { query }));
  }

  async history(): Promise<readonly ListedChannel[]> {
    return readChannels(await this.ask('readZapHistory'));
  }

  async toggleFavorite(channelId: string): Promise<boolean> {
    const answer = await this.ask('toggleChannelFavorite', { channelId });
    // Only an explicit true counts. False can therefore also mean that the session was over or the
    // answer had another shape.
    return isJsonObject(answer) && answer['isFavorite'] === true;
  }

  async guide(channelId: string, from: Date, to: Date): Promise<ChannelGuide> {
    // Dates travel as milliseconds since 1970, because the argument has to be plain data.
    const window = { fromUtcMs: from.getTime(), toUtcMs: to.getTime() };
    return readGuide(await this.ask('readEpgRange', { channelIds: [channelId], ...window }));
  }

  /** The app ends this session for it, if the programme can be had. */
  async playCatchup(channelId: string, { title, start, end }: GuideProgramme): Promise<void> {
    const programme = { title, startUtcMs: start.getTime(), endUtcMs: end.getTime() };
    await this.ask('playCatchup', { channelId, ...programme });
  }

  /** Only the app can ask an addon. */
  readonly renewStream: RenewStream = async (stream, { hasFailed = false } = {}) => {
    // The first renewal stores the address it started from, later ones carry it along: A renewed
    // to B has firstUrl A, and B renewed to C still has firstUrl A.
    const { url, firstUrl = url, origin } = stream;
    // Without an origin the app couldn't be told where the stream came from, so the same object
    // goes back unasked.
    if (!origin) return stream;
    const question = { url: url.toString(), origin: { ...origin }, hasFailed };
    const answer = await this.ask('renewStream', question);
    // Falsy when the answer is no object or its address can't be parsed. The caller then gets its
    // old stream back unchanged, not an error.
    const present = isJsonObject(answer) && Address.parse(optionalText(answer, 'url') ?? '');
    if (!present) return stream;
    // The origin comes from the answer, so the next renewal asks with the new one.
    return { ...stream, url: present, firstUrl, origin: StreamOrigin.fromJson(answer['origin']) };
  };

  async episode(wish: EpisodeWish): Promise<EpisodeOrder | undefined> {
    const { direction, isSeen, position, duration = null } = wish;
    const place = { lastPositionMs: position, durationMs: duration };
    // Only the trigger carries isSeen to the app; the position and duration go along either way.
    const trigger = isSeen ? 'up_next' : 'user';
    return readEpisodeOrder(await this.ask('resolveEpisode', { direction, trigger, ...place }));
  }

  private async ask(method: string, argument: PlainData = {}): Promise<PlainData> {
    // Assigned before the first await, so a second question in the same turn finds the promise and
    // starts no loop of its own.
    this.hasAnswered ??= this.waitForApp();
    await this.hasAnswered;
    // Looked at after the wait, since end() may have been called during it.
    return this.isOver ? null : this.callApp(method, argument);
  }

  private async waitForApp(): Promise<void> {
    while (!this.isOver) {
      // A rejected ping becomes null, which is not 'pong', so it counts as "not yet" and the loop
      // goes on. There is no limit on the tries: only 'pong' or end() stops them.
      if ((await this.callApp('ping', null).catch(() => null)) === 'pong') return;
      await new Promise<void>((resolve) => void this.startTimer(NEXT_PING_MS, resolve));
    }
  }
}
