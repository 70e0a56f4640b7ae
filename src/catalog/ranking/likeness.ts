import { withoutNumber } from '../../titles/names/season_episode.ts';
import type { PlayedVersion } from '../../watch_state/played_version.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import { withoutSharers } from '../candidates/without_sharers.ts';

type Words = ReadonlySet<string>;

interface Written {
  /** Of its file and of all that an addon writes: what is the same for the next episode. */
  readonly lasting: readonly Words[];
  readonly all: Words;
  /** To the letter, without numbers. */
  readonly text: string;
}

const WORD = /[\p{L}\p{N}]+|\p{RI}{2}/gu;
/** "S01E02", "1.4 GB", "👤 1.2k": they change by the episode or by the hour. */
const NUMBERS = /\d[\d.,]*k?/gi;
/** Hundreds of streams are compared anew whenever another source answers. */
const writtenOf = new WeakMap<StreamCandidate, Written>();

/**
 * Whether an addon writes of a stream what it wrote of a known one, maybe of another episode: its file is called so, or
 * all is the same.
 */
export function isWrittenAs(version: PlayedVersion): (candidate: StreamCandidate) => boolean {
  const { lasting, all } = read(version);
  // Earlier versions kept the file alone, or but a part of what is written.
  const isPart = version.about === undefined && all.size > 0;
  return (candidate) => {
    const other = readOnce(candidate);
    return (
      other.lasting.some((words, i) => isSame(words, lasting[i]!)) ||
      (isPart && hasAll(other.all, all))
    );
  };
}

/** Whether all is the same but for numbers: a flag or the order of words may be all that tells two languages apart. */
export function isWhollyWrittenAs(version: PlayedVersion): (candidate: StreamCandidate) => boolean {
  const { text } = read(version);
  return (candidate) => readOnce(candidate).text === text;
}

/** From 0 to 1: how much of what is written of a known stream and of another one is the same. */
export function likenessTo(version: PlayedVersion): (candidate: StreamCandidate) => number {
  const before = read(version).all;
  const weight = weightOf([...before]);
  return (candidate) => {
    const words = [...readOnce(candidate).all];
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

function readOnce(candidate: StreamCandidate): Written {
  const known = writtenOf.get(candidate) ?? read(StreamCandidate.version(candidate));
  writtenOf.set(candidate, known);
  return known;
}

function read({ label, about = label }: PlayedVersion): Written {
  const text = `${label}\n${about}`;
  return {
    lasting: [label, about].map(lastingWordsIn),
    all: wordsIn(text),
    text: text.replace(NUMBERS, ''),
  };
}

function lastingWordsIn(text: string): Words {
  return wordsIn(text.split('\n').map(withoutNumber).join('\n'));
}

function wordsIn(text: string): Words {
  return new Set(withoutSharers(text).match(WORD));
}
