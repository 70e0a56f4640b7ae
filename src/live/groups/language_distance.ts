import { groupTitleLanguageVerdict } from '../../titles/language/group_language.ts';
import { leadingTitleTag } from '../../titles/language/language_tags.ts';
import { REGION_TAGS } from '../../titles/words/tags.ts';

/**
 * How far the channels of a group are from a language, by the group's name: the nearest first, and those whose name
 * doesn't tell the language infinitely far. A country with several languages is farther than one of that language.
 */
export function languageDistance(groupName: string, language: string): number {
  const { languages } = groupTitleLanguageVerdict(groupName);
  if (!languages.has(language)) return Infinity;
  const tag = leadingTitleTag(groupName)?.toLowerCase() ?? '';
  return languages.size > 1 || REGION_TAGS.has(tag) ? 1 : 0;
}
