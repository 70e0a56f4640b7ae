import { isFileMark } from '../../titles/names/title_words.ts';

/** "⏳", "[DB download]" */
const MARKS_IN_NAME = /[⏳⏬⬇❌]|[[(][^\])]*\bdownload\b/iu;
/** But an episode may be called "Not Ready to Leave", and "⏳ 1h 52m" is how long it is. */
const SAID =
  /\b(?:un|not |non-)cached\b|(?<![\p{L}\d][ .-]*)not ready(?![ .]*[\p{L}\d])|⏳[^\d\n]*$/imu;
/** "[DB⚡]" and "[DB+]", but "[FR] ⚡" is only a fast server. */
const SERVICE_WITH_READY_ONES = /^\[(\p{L}+) ?[⚡+]/u;

/**
 * Tells which of an addon's streams its service must fetch first: a clip says so until that is done. Some mark only
 * what is ready, so that "[DB]" beside "[DB⚡]" isn't.
 */
export function mustBeFetchedAmong(
  names: readonly string[],
): (name: string, about: string) => boolean {
  const services = names
    .flatMap((name) => SERVICE_WITH_READY_ONES.exec(name)?.[1] ?? [])
    .filter((service) => !isFileMark(service));
  const bare = [...new Set(services)].map((service) => `[${service}]`);
  return (name, about) =>
    MARKS_IN_NAME.test(name) ||
    SAID.test(about) ||
    bare.some((service) => name.startsWith(service));
}
