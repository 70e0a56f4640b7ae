/*
 * Turns the streams of one addon into candidates that can be listed beside those of other sources.
 * The names of all streams are gathered first, as whether one must be fetched is judged with the
 * whole list known. Each stream's name, title and description are then joined into one text in
 * plain letters, from which file, languages, size and picture are read. The size comes before the
 * kind of match and the notice, since both look for clips only among small streams.
 */
import { foldStyledLetters } from '../../core/letters/styled_letters.ts';
import { Address } from '../../platform/address/address.ts';
import { type JsonObject, textIn } from '../../platform/json/json_object.ts';
import type { MediaKind } from '../../sources/offer/media_kind.ts';
import type { StreamProtocol } from '../../sources/offer/stream_protocol.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import type { StremioStream } from '../../sources/stremio/client/stremio_stream.ts';
import { languagesOfRelease } from '../../titles/language/release_languages.ts';
import { languagesOfStream } from './addon_languages.ts';
import { isTrailer, noticeRank, tellsMoreThan } from './clip_in_place.ts';
import { mustBeFetchedAmong } from './must_be_fetched.ts';
import { pictureOf } from './picture_of.ts';
import type { StreamCandidate } from './stream_candidate.ts';

const CONFIDENCE = 0.95;
const MIB = 1024 * 1024;
/**
 * The first size in the text counts. "Gb" is left out on purpose of the pattern, and a letter
 * behind the unit rules out "MBps".
 */
const SIZE = /(\d+(?:\.\d+|,\d{1,2})?)\s*(GB|MB|gb|mb|Go|Mo)(?!\p{L})/u;
/** Not even an episode is smaller. */
const SMALLEST_FILM = 50 * MIB;

export interface WantedStreams {
  /** The film's or the series' title. */
  readonly title: string;
  readonly mediaKind: MediaKind;
}

/** What an addon answered for a title, in its order; what can't be opened is left out. */
export function candidatesFromAddon(
  { id, name, configValues }: Pick<SourceRecord, 'id' | 'name' | 'configValues'>,
  streams: readonly StremioStream[],
  { title, mediaKind }: WantedStreams,
): StreamCandidate[] {
  const addonId = configValues['recordId'] ?? id;
  const addonName = plainLettersOf(name);
  const tellsMore = tellsMoreThan(`${title}\n${addonName}`);
  // Holds a name for streams without an address too, so that position fits both lists.
  const names = streams.map((stream) => plainLettersOf(stream.name ?? ''));
  const mustBeFetched = mustBeFetchedAmong(names);
  // An empty list drops a stream without moving the position of those behind it, which their ids
  // are made of.
  return streams.flatMap((stream, position): StreamCandidate[] => {
    const url = stream.url ? Address.parse(stream.url) : undefined;
    if (!url) return [];
    const called = names[position]!;
    const { title: says, description, behaviorHints = {} } = stream;
    const about = plainLettersOf([called, says, description].filter(Boolean).join('\n'));
    const named = textIn(behaviorHints, 'filename');
    const file = named || fileIn(about);
    // Without a file, '' is passed: every text includes it, so it adds no piece of its own there.
    const { readers, ...spoken } = languagesOfStream(about, file ?? '', { title, addonName });
    const sizeBytes = streamSizeBytes(behaviorHints, about);
    // An unknown size counts as 0 and so as small: such a stream can still be found to be a
    // trailer.
    const isSmall = (sizeBytes ?? 0) < SMALLEST_FILM;
    const written = [about, named].join('\n');
    return [
      {
        id: `stremio:${addonId}:${position}`,
        sourceId: id,
        sourceName: name,
        label: streamDisplayLabel(stream),
        url,
        title,
        mediaKind,
        protocol: protocolOf(url.toString().toLowerCase()),
        headers: {},
        qualityLabel: pictureOf(about.replaceAll(addonName, '')) ?? pictureOf(file ?? ''),
        sizeBytes,
        confidence: CONFIDENCE,
        multiLanguage: false,
        matchKind: isSmall && isTrailer(written, tellsMore) ? 'titleFallback' : 'tmdbExact',
        ...spoken,
        offer: {
          place: position,
          mustBeFetched: mustBeFetched(called, about),
          notice:
            isSmall && spoken.languageSignal === 'neutral' ? noticeRank(written, tellsMore) : 0,
          file,
          readers,
          group: textIn(behaviorHints, 'bingeGroup') || undefined,
        },
        episodes: [],
      },
    ];
  });
}

/** Some write in other forms of letters: "𝗚𝗲𝗿𝗺𝗮𝗻", "ɢᴇʀᴍᴀɴ". */
function plainLettersOf(text: string): string {
  // NFKC turns "𝗚" into "G" but leaves small capitals such as "ɢ" as they are, so these need the
  // folding before it.
  return foldStyledLetters(text).normalize('NFKC');
}

/** Addons often send addresses of other programs, where the type stands anywhere. */
function protocolOf(url: string): StreamProtocol {
  // Must come before the look for ".ts": "/hls/7.ts" is a manifest here. The caller passes the
  // address in small letters.
  if (url.includes('.m3u8') || url.includes('/hls/')) return 'hlsManifest';
  return url.includes('.ts') ? 'mpegTs' : 'progressive';
}

/** Newer addons describe a stream where others have its title. */
function streamDisplayLabel({ name, description, title = description }: StremioStream): string {
  // The set keeps one of two equal texts: name "A" and title "A" give "A", not "A - A".
  return [...new Set([name, title])].filter(Boolean).join(' - ') || 'Stream';
}

function fileIn(about: string): string | undefined {
  return about.split('\n').find((line) => languagesOfRelease(line).isOfFile);
}

/** What the addon says in numbers, else what it writes. */
function streamSizeBytes({ videoSize }: JsonObject, about: string): number | undefined {
  if (typeof videoSize === 'number' && videoSize > 0) return Math.trunc(videoSize);
  const [, number = '0', unit = ''] = SIZE.exec(about) ?? [];
  // "1,5 GB" becomes 1.5 × 1024 MiB, which is 1,610,612,736 bytes. Without a match the number is
  // '0', which ends as undefined below.
  const bytes =
    Number(number.replace(',', '.')) * MIB * (unit.toLowerCase().startsWith('g') ? 1024 : 1);
  return bytes > 0 ? Math.round(bytes) : undefined;
}
