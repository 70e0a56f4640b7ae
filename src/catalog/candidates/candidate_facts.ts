import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { StreamCandidate } from './stream_candidate.ts';

const MIB = 2 ** 20;
const GIB = 2 ** 30;
/** Below this a stream may belong to another title. */
const CERTAIN = 0.9;

interface CandidateNames {
  readonly title: string;
  readonly subtitle: string;
}

/** What tells a stream from the others first: its language and quality, where they are known. */
export function candidateNames(candidate: StreamCandidate): CandidateNames {
  const { label, sourceName, qualityLabel } = candidate;
  const tags = [languageTag(candidate), qualityLabel?.toUpperCase()].filter(Boolean);
  if (tags.length === 0) return { title: label, subtitle: sourceName };
  return { title: tags.join(' · '), subtitle: `${sourceName} · ${label}` };
}

export function sizeText(bytes = 0): string | undefined {
  if (bytes <= 0) return undefined;
  if (bytes < GIB) return `${Math.round(bytes / MIB)} MB`;
  const size = bytes / GIB;
  return `${size.toFixed(size < 10 ? 1 : 0)} GB`;
}

export function warningText(
  { confidence = 1 }: StreamCandidate,
  { candidates }: OrvyL10n,
): string | undefined {
  return confidence < CERTAIN ? candidates.uncertainMatch : undefined;
}

function languageTag(candidate: StreamCandidate): string | undefined {
  if (candidate.multiLanguage) return 'Multi';
  if (candidate.languageSignal !== 'explicit') return undefined;
  return StreamCandidate.singleLanguage(candidate)?.toUpperCase();
}
