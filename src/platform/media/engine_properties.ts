import type { PlainData } from '../host/plain_data.ts';
import type { MediaState, MediaTrack, MediaTracks, MediaVideo, TrackKind } from './media_state.ts';

/** What the engine last told of its properties; null or missing ones have no value yet. */
type EngineProperties = Readonly<Record<string, PlainData>>;

const KINDS: Readonly<Record<string, TrackKind>> = {
  video: 'video',
  audio: 'audio',
  sub: 'subtitle',
};

/** Many films are a little longer than they say, which comes out at their end. */
const MAX_CORRECTION = 1.25;

interface Past {
  readonly hasFailed: boolean;
}

export function stateFrom(properties: EngineProperties, { hasFailed }: Past): MediaState {
  const isAtEnd = properties['eof-reached'] === true;
  // "seeking" has no value until the film is loaded, and is true until its first picture.
  const isSeeking = !isAtEnd && properties.seeking !== false;
  const position = milliseconds(properties['time-pos']);
  const loadedLength = milliseconds(properties.duration);
  // The engine stops telling once it has loaded all, and after a seek until it has loaded something.
  const isSilent = position > 0 && properties['demuxer-cache-time'] === null;
  const silentlyLoaded = properties.seeking === false ? loadedLength : position;
  return {
    position,
    duration: growsWhileLoading(properties) ? 0 : loadedLength,
    buffered: isSilent ? silentlyLoaded : milliseconds(properties['demuxer-cache-time']),
    playing: !isAtEnd && properties.pause !== true,
    buffering: isSeeking || (!isAtEnd && properties['paused-for-cache'] === true),
    seeking: isSeeking,
    completed: isAtEnd && !hasFailed,
    hasParts: properties['file-format'] === 'hls',
    tracks: readTracks(properties['track-list'], properties['sub-visibility'] !== false),
    video: readVideo(properties['video-params'], properties['video-out-params']),
  };
}

/** Where a stream doesn't tell its length, the engine tells that of the loaded part. */
function growsWhileLoading(properties: EngineProperties): boolean {
  const { 'file-format': format, 'file-size': size, duration } = properties;
  // Without its size in bytes, such a stream says that of its first part.
  if (format === 'mpegts' && typeof size !== 'number') return true;
  // What the stream said before anything of it was loaded.
  const { 'said-duration': said = Infinity } = properties;
  return Number(duration) > Number(said) * MAX_CORRECTION;
}

function milliseconds(seconds: PlainData | undefined): number {
  return typeof seconds === 'number' ? Math.round(seconds * 1000) : 0;
}

function readTracks(list: PlainData | undefined, showsSubtitles: boolean): MediaTracks {
  const tracks: Record<TrackKind, MediaTrack[]> = { video: [], audio: [], subtitle: [] };
  for (const entry of Array.isArray(list) ? list : []) {
    const fields = record(entry as PlainData);
    const kind = KINDS[text(fields.type) ?? ''];
    // The cover of a song is a picture, but no film.
    if (!kind || fields.albumart === true) continue;
    tracks[kind].push({
      id: `${number(fields.id)}`,
      title: text(fields.title),
      language: text(fields.lang),
      codec: text(fields.codec),
      channels: number(fields['demux-channel-count']) ?? number(fields['audio-channels']),
      pixels: pixelsOf(fields['demux-w'], fields['demux-h']),
      isDefault: fields.default === true,
      isForced: fields.forced === true,
      isDescribed: fields['visual-impaired'] === true,
      isLoaded: fields.selected === true,
      isSelected: fields.selected === true && (kind !== 'subtitle' || showsSubtitles),
    });
  }
  return tracks;
}

function pixelsOf(width?: PlainData, height?: PlainData): number | undefined {
  return (number(width) ?? 0) * (number(height) ?? 0) || undefined;
}

/** The decoder knows the colours of the film, the output its shape. */
function readVideo(
  decoded: PlainData | undefined,
  shown: PlainData | undefined,
): MediaVideo | undefined {
  const { dw, dh } = record(shown);
  const width = number(dw);
  const height = number(dh);
  if (!width || !height) return undefined;
  return { width, height, gamma: text(record(decoded).gamma) };
}

function record(value: PlainData | undefined): Readonly<Record<string, PlainData | undefined>> {
  const isRecord = typeof value === 'object' && value !== null && !Array.isArray(value);
  return isRecord ? (value as Readonly<Record<string, PlainData | undefined>>) : {};
}

function text(value: PlainData | undefined): string | undefined {
  return typeof value === 'string' ? value : undefined;
}

function number(value: PlainData | undefined): number | undefined {
  return typeof value === 'number' ? value : undefined;
}
