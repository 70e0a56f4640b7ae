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
    const words = wordsOf(other);
    const shared = [...words].filter((word) => before.has(word)).length;
    return shared / Math.max(1, words.size + before.size - shared);
  };
}

const wordsOf = ({ label, about = '' }: Written): Words => wordsIn(`${label}\n${about}`);

function wordsIn(text: string): Words {
  return new Set(withoutSharers(text).match(WORD));
}
