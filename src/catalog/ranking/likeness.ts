import type { PlayedVersion } from '../../watch_state/played_version.ts';
import { withoutSharers } from '../candidates/without_sharers.ts';

type Written = Pick<PlayedVersion, 'label' | 'about'>;
type Words = ReadonlySet<string>;

/** "1.57" is one, "Lamp.2019.1080p" three. */
const WORD = /\d+(?:[.,]\d+)+(?![\p{L}\d])|[\p{L}\p{N}]+/gu;

/** Whether a source writes of a stream what it wrote of a known one: its file is called so, or all else is the same. */
export function isWrittenAs({ label, about = '' }: Written): (other: Written) => boolean {
  const known = [label, about].map(wordsIn).filter(({ size }) => size > 0);
  return (other) => {
    const words = wordsOf(other);
    return known.some((some) => [...some].every((word) => words.has(word)));
  };
}

/** From 0 to 1: how much of what is written of a known stream and of another one is the same. */
export function likenessTo(known: Written): (other: Written) => number {
  const before = wordsOf(known);
  return (other) => {
    const words = [...wordsOf(other)];
    const shared = weightOf(words.filter((word) => before.has(word)));
    return shared / Math.max(1, weightOf(words) + weightOf([...before]) - shared);
  };
}

/** Numbers often change by the hour, but there is a "Server 2", too. */
function weightOf(words: readonly string[]): number {
  const numbers = words.filter((word) => !/\p{L}/u.test(word)).length;
  return words.length - numbers * 0.7;
}

const wordsOf = ({ label, about = '' }: Written): Words => wordsIn(`${label}\n${about}`);

function wordsIn(text: string): Words {
  return new Set(withoutSharers(text).match(WORD));
}
