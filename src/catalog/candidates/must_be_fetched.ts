import { languagesOfEntry } from '../../titles/language/listed_languages.ts';
import { isFileMark } from '../../titles/names/title_words.ts';

/** "⏳", "[DB download]" */
const MARKS_IN_NAME = /[⏳⏬⬇❌]|[[(][^\])]*\bdownload\b/iu;
const UNCACHED = /\b(?:un|not |non-)cached\b/i;
/** But an episode may be called "Not Ready to Leave". */
const NOT_READY = /(?<![\p{L}\d][ .-]*)not ready(?: yet)?(?![ .]*[\p{L}\d])/iu;
/** "⬇️ DB", but neither "⬇️ Direct", "⬇️ MP4" nor "⏳ 1h 52m". */
const SIGN_BEFORE_SERVICE = /[⏳⏬⬇]\uFE0F? ?(\p{Lu}{2,3})(?![\p{L}\d:-])/gu;
/** "[DB⚡]", "[⚡DB]" and "[DB+]", but "[FR] ⚡" is only a fast server, and "[EN+FR]" has two languages. */
const SERVICE_WITH_READY_ONES = /[[(](?:⚡\uFE0F? ?(\p{L}+)|(\p{L}+) ?(?:⚡\uFE0F?|\+))[\])]/u;

/**
 * Tells which of an addon's streams its service must fetch first: a clip says so until that is done. Some mark only
 * what is ready, so that "[DB]" beside "[DB⚡]" isn't.
 */
export function mustBeFetchedAmong(
  names: readonly string[],
): (name: string, about: string) => boolean {
  const services = names
    .flatMap((name) => SERVICE_WITH_READY_ONES.exec(name)?.slice(1) ?? [])
    .filter((service) => service && isService(service));
  const bare = [...new Set(services)].flatMap((service) => [`[${service}]`, `(${service})`]);
  return (name, about) =>
    MARKS_IN_NAME.test(name) ||
    [UNCACHED, NOT_READY].some((words) => words.test(about)) ||
    [...about.matchAll(SIGN_BEFORE_SERVICE)].some(([, code = '']) => isService(code)) ||
    bare.some((service) => name.includes(service));
}

/** But "HD" is a picture, and "DE" a language. */
function isService(code: string): boolean {
  return !isFileMark(code) && languagesOfEntry(code).size === 0;
}
