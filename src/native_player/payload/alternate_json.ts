/*
 * Flattens a stream candidate into plain data for a native player, with language and subtitles
 * taken from its version. Unknown details such as quality or size are written as null, so that
 * their keys stay.
 */
import { isSure, mayBeNotice } from '../../catalog/candidates/match_rank.ts';
import { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import { StreamOrigin } from '../../catalog/candidates/stream_origin.ts';
import type { PlainData } from '../../platform/host/plain_data.ts';
import { StreamProtocolTexts } from './stream_protocol_texts.ts';

/** One of the streams that a native player may change to by itself. */
export function alternateJson(candidate: StreamCandidate) {
  const { language, isSubtitled } = StreamCandidate.version(candidate);
  // A stream must be fetched when its offer says so or when it may be a notice; without an offer,
  // the second test alone decides.
  return {
    candidateId: candidate.id,
    label: candidate.label,
    streamUrl: candidate.url.toString(),
    origin: StreamOrigin.toJson(candidate.origin),
    sourceName: candidate.sourceName,
    // "fr", "en,fr" or "multi"; empty when none is told.
    language: candidate.languageSignal === 'explicit' ? language : '',
    likelyLanguage: candidate.likelyLanguage ?? null,
    isSubtitled,
    mustBeFetched: candidate.offer?.mustBeFetched === true || mayBeNotice(candidate),
    quality: candidate.qualityLabel ?? null,
    sizeBytes: candidate.sizeBytes ?? null,
    confidence: candidate.confidence ?? null,
    isSure: isSure(candidate),
    protocol: StreamProtocolTexts.textOf(candidate.protocol),
    headers: candidate.headers,
  } satisfies PlainData;
}
