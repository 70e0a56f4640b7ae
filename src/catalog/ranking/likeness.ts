import { withoutNumber } from '../../titles/names/season_episode.ts';
import type { PlayedVersion } from '../../watch_state/played_version.ts';
import { withoutSharers } from '../candidates/without_sharers.ts';

type Written = Pick<PlayedVersion, 'label' | 'about'>;
type Words = ReadonlySet<string>;

const WORD = /[\p{L}\p{N}]+/gu;

/**
 * Whether an addon writes of a stream what it wrote of a known one, maybe of another episode: its file is called so, or
 * all is the same.
 */
export function isWrittenAs({ label, about }: Written): (other: Written) => boolean {
  const file = lastingWordsIn(label);
  const all = lastingWordsIn(about ?? label);
  // Earlier versions kept the file alone, or but a part of what is written.
  const part = wordsIn(about === undefined ? label : '');
  return (other) =>
    isSame(lastingWordsIn(other.label), file) ||
    isSame(lastingWordsIn(other.about), all) ||
    (part.size > 0 && hasAll(wordsOf(other), part));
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

const isSame = (one: Words, other: Words) =>
  one.size > 0 && one.size === other.size && hasAll(one, other);

const wordsOf = ({ label, about = '' }: Written): Words => wordsIn(`${label}\n${about}`);

function lastingWordsIn(text = ''): Words {
  return wordsIn(text.split('\n').map(withoutNumber).join('\n'));
}

function wordsIn(text = ''): Words {
  return new Set(withoutSharers(text).match(WORD));
}
