import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { isSure } from './match_rank.ts';
import type { StreamCandidate } from './stream_candidate.ts';
import { withoutName } from './without_name.ts';

const MIB = 2 ** 20;
const GIB = 2 ** 30;

interface CandidateNames {
  readonly title: string;
  readonly subtitle: string;
}

/**
 * What tells a stream from the others first: its language and quality, where they are known; but what may
 * be another title says its own.
 */
export function candidateNames(candidate: StreamCandidate): CandidateNames {
  const { label, origin, sourceName, qualityLabel } = candidate;
  const tags = [languageTag(candidate), qualityLabel?.toUpperCase()].filter(Boolean);
  if (tags.length === 0 || !isSure(candidate)) {
    return { title: label, subtitle: [sourceName, ...tags].join(' · ') };
  }
  // Addons have it by its number: its name tells nothing there, and fills the row.
  const rest = origin ? withoutName(label) : label;
  return { title: tags.join(' · '), subtitle: `${sourceName} · ${rest}` };
}

export function sizeText(bytes = 0): string | undefined {
  if (bytes <= 0) return undefined;
  if (bytes < GIB) return `${Math.round(bytes / MIB)} MB`;
  const size = bytes / GIB;
  return `${size.toFixed(size < 10 ? 1 : 0)} GB`;
}

export function warningText(
  candidate: StreamCandidate,
  { candidates }: OrvyL10n,
): string | undefined {
  return isSure(candidate) ? undefined : candidates.uncertainMatch;
}

function languageTag(candidate: StreamCandidate): string | undefined {
  if (candidate.multiLanguage) return 'Multi';
  if (candidate.languageSignal !== 'explicit') return undefined;
  return [...candidate.languages].join('/').toUpperCase();
}
