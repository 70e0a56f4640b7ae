import type { PlayedVersion } from '../../watch_state/played_version.ts';
import { withoutSharers } from '../candidates/without_sharers.ts';

type Written = Pick<PlayedVersion, 'label' | 'about'>;
type Words = ReadonlySet<string>;

const WORD = /[\p{L}\p{N}]+/gu;

/** Whether an addon writes of a stream what it wrote of a known one: its file is called so, or all else is the same. */
export function isWrittenAs(known: Written): (other: Written) => boolean {
  const texts = textsOf(known);
  return (other) => {
    const isKeptVaguely = known.about === undefined && other.about !== undefined;
    if (isKeptVaguely) return texts.some((text) => hasAll(wordsOf(other), text));
    const others = textsOf(other);
    return texts.some((text) =>
      others.some((words) => words.size === text.size && hasAll(words, text)),
    );
  };
}

/** From 0 to 1: how much of what is written of a known stream and of another one is the same. */
export function likenessTo(known: Written): (other: Written) => number {
  const before = wordsOf(known);
  const weight = weightOf([...before]);
  return (other) => {
    const words = [...wordsOf(other)];
    const shared = weightOf(words.filter((word) => before.has(word)));
    return shared / Math.max(1, weight + weightOf(words) - shared);
  };
}

/** Numbers often change by the hour, but there is a "Server 2", too. */
function weightOf(words: readonly string[]): number {
  const numbers = words.filter((word) => !/\p{L}/u.test(word)).length;
  return words.length - numbers * 0.7;
}

const hasAll = (words: Words, some: Words) => [...some].every((word) => words.has(word));

const textsOf = ({ label, about = '' }: Written): readonly Words[] =>
  [label, about].map(wordsIn).filter(({ size }) => size > 0);

const wordsOf = ({ label, about = '' }: Written): Words => wordsIn(`${label}\n${about}`);

function wordsIn(text: string): Words {
  return new Set(withoutSharers(text).match(WORD));
}
