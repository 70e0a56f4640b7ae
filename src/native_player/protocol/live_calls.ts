/*
 * Answers what a native player asks while it plays. handleLiveCall looks the method up in a table;
 * the entry reads its parameters from the JSON argument, asks the app's callbacks where it needs
 * them, and has the result written as plain data. Null means that there is no answer, while the
 * list methods give an empty list instead. No state is kept between calls, so several may be under
 * way at once.
 */
import { StreamOrigin } from '../../catalog/candidates/stream_origin.ts';
import type { RenewableStream } from '../../catalog/discovery/renew_stream.ts';
import { Address } from '../../platform/address/address.ts';
import { NoChannelHandlerError } from '../../platform/host/errors.ts';
import type { PlainData } from '../../platform/host/plain_data.ts';
import {
  isJsonObject,
  type JsonObject,
  optionalFlag,
  optionalNumber,
  optionalText,
  optionalWholeNumber,
  textsMember,
} from '../../platform/json/json_object.ts';
import {
  channelObject,
  episodeTarget,
  groupsObject,
  guideChannelObject,
  osdObject,
  renewedObject,
  streamTarget,
} from './answer_objects.ts';
import type { NativePlayerCallbacks } from './native_player_callbacks.ts';
import { timeIn } from './native_player_result.ts';

/** Nobody chose the next episode: the present one was seen to its end. */
const AUTOMATIC_TRIGGERS: readonly unknown[] = ['auto', 'up_next'];

/**
 * An entry may answer at once or with a promise; handleLiveCall awaits either.
 */
type LiveMethod = (
  app: NativePlayerCallbacks,
  argument: JsonObject,
) => PlainData | Promise<PlainData>;

/** What a native player may call, and how it is answered. */
const METHODS: Readonly<Record<string, LiveMethod>> = {
  ping: () => 'pong',

  // A missing direction means forward, but a 0 is passed on as 0, which the question counts as the
  // episode before. A missing position becomes 0, while a missing duration stays undefined, so the
  // app can tell that it is unknown.
  resolveEpisode: async (app, argument) =>
    objectOf(
      episodeTarget,
      await app.resolveEpisode({
        direction: optionalWholeNumber(argument, 'direction') ?? 1,
        lastPosition: timeIn(argument, 'lastPositionMs') ?? 0,
        duration: timeIn(argument, 'durationMs'),
        autoAdvance: AUTOMATIC_TRIGGERS.includes(argument['trigger']),
      }),
    ),

  /** No answer where the stream still lies there. */
  async renewStream(app, argument) {
    // A missing address is parsed as an empty text, and whatever gives no address ends the call
    // before the app is asked.
    const url = Address.parse(optionalText(argument, 'url') ?? '');
    if (!url) return null;
    const stream: RenewableStream = { url, origin: StreamOrigin.fromJson(argument['origin']) };
    const hasFailed = optionalFlag(argument, 'hasFailed');
    const present = await app.renewStream(stream, { hasFailed });
    // Compared as objects, not by content: the callback must hand back the very stream it was
    // given to say that nothing changed. An equal copy would be sent as a renewed stream.
    return present === stream ? null : renewedObject(present);
  },

  resolveAdjacent: async (app, argument) =>
    objectOf(
      streamTarget,
      await app.resolveAdjacent(optionalWholeNumber(argument, 'direction') ?? 1),
    ),

  // Without a number there is no sensible default, unlike a direction, so the app isn't asked.
  async resolveByNumber(app, argument) {
    const number = optionalWholeNumber(argument, 'number');
    return number === undefined ? null : objectOf(streamTarget, await app.resolveByNumber(number));
  },

  osdInfo: async (app) => objectOf(osdObject, await app.osdInfo()),

  // Where the app has no groups the answer keeps its shape: an empty list and a null
  // activeGroupId.
  listChannelGroups: async (app) => groupsObject((await app.listChannelGroups()) ?? { groups: [] }),

  // A missing groupId is passed on as undefined, which the callback takes as the group of the
  // channel that plays.
  listChannels: async (app, argument) =>
    (await app.listChannels(optionalText(argument, 'groupId')))?.map(channelObject) ?? [],

  searchChannels: async (app, argument) =>
    (await app.searchChannels(optionalText(argument, 'query') ?? ''))?.map(channelObject) ?? [],

  readZapHistory: async (app) => (await app.readZapHistory())?.map(channelObject) ?? [],

  // Null says that no channel was named; an object with false may also mean that the app gave no
  // new state.
  async toggleChannelFavorite(app, argument) {
    const channelId = optionalText(argument, 'channelId');
    if (channelId === undefined) return null;
    return { isFavorite: (await app.toggleChannelFavorite(channelId)) ?? false };
  },

  async channelSelected(app, argument) {
    const id = optionalText(argument, 'id');
    if (id === undefined) return null;
    return objectOf(streamTarget, await app.channelSelected(id, optionalText(argument, 'groupId')));
  },

  async readEpgRange(app, argument) {
    const channelIds = textsMember(argument, 'channelIds');
    const from = momentIn(argument, 'fromUtcMs');
    const to = momentIn(argument, 'toUtcMs');
    // Both moments are Date objects or undefined, so a time of 0 still passes this test: new
    // Date(0) is truthy, where the bare number would not be.
    if (channelIds.length === 0 || !from || !to) return { channels: [] };
    const channels = await app.readEpgRange(channelIds, from, to);
    return { channels: channels?.map(guideChannelObject) ?? [] };
  },

  // Answered with null in every case. The callback returns nothing to wait for, as the catch-up
  // plays in a session of its own.
  playCatchup(app, argument) {
    const channelId = optionalText(argument, 'channelId');
    const start = momentIn(argument, 'startUtcMs');
    const end = momentIn(argument, 'endUtcMs');
    if (channelId === undefined || !start || !end) return null;
    app.playCatchup({ channelId, start, end, title: optionalText(argument, 'title') });
    return null;
  },
};

/** Answers a call of the native player. It gets no answer where the app has failed. */
export async function handleLiveCall(
  app: NativePlayerCallbacks,
  method: string,
  argument: PlainData,
): Promise<PlainData> {
  // Looks at the table's own members only. A method called "toString" would otherwise be found on
  // the object's prototype and be called.
  if (!Object.hasOwn(METHODS, method)) return null;
  try {
    // The await has to stand inside the try, or a rejected promise would slip past the catch. An
    // argument that is no object is read as an empty one, so each entry falls back to its
    // defaults.
    return (await METHODS[method]?.(app, isJsonObject(argument) ? argument : {})) ?? null;
  } catch (error) {
    // A missing handler is passed on to the caller; any other error is logged and answered with
    // null.
    if (error instanceof NoChannelHandlerError) throw error;
    const trace = error instanceof Error ? `\n${error.stack}` : '';
    console.log(`[Orvy][native_player] live ${method} failed: ${String(error)}${trace}`);
    return null;
  }
}

/**
 * Undefined alone becomes null. False, 0 or an empty text would still reach the writer.
 */
function objectOf<Value>(write: (value: Value) => PlainData, value: Value | undefined): PlainData {
  return value === undefined ? null : write(value);
}

/**
 * Unlike timeIn this gives a Date, for the callbacks that take moments; 0 gives the start of 1970,
 * not undefined.
 */
export function momentIn(json: JsonObject, name: string): Date | undefined {
  const time = optionalNumber(json, name);
  return time === undefined ? undefined : new Date(time);
}
