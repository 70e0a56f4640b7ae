/*
 * Gives each sorting criterion its title and, where it takes a value, the values to choose from.
 * The list of rules uses the titles, and the sheet for a rule's value uses the options. Only the
 * keys of the options are stored; the labels follow the language of the app.
 */
import type { SortingCriterion } from '../../../core/settings/sorting_rule.ts';
import type { OrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { OrvyLocale } from '../../../core/texts/orvy_locale.ts';
import { namedLanguage } from '../language/find_languages.ts';

interface RuleTexts {
  readonly title: string;
  /** What it can prefer; none for a criterion that takes no value. */
  readonly values?: {
    /**
     * Shown when a rule has no value, so it describes what the criterion prefers by default.
     */
    readonly defaultLabel: string;
    /**
     * From the stored value to its label. The order of the entries is the order in the sheet.
     */
    readonly options: ReadonlyMap<string, string>;
  };
}

/**
 * Each is stored as it is shown, so a changed spelling would leave rules saved earlier without a
 * matching option.
 */
const QUALITIES = ['4K', '1080p', '720p', '480p'];

export function rankingRuleTexts(
  { settings: words, localeName }: OrvyL10n,
  criterion: SortingCriterion,
): RuleTexts {
  // There is no default case: a new criterion needs a case of its own to have a title.
  switch (criterion) {
    case 'language':
      return {
        title: words.ruleLanguage,
        values: {
          defaultLabel: words.preferredAudioFirst,
          options: new Map(
            OrvyLocale.values.map((code) => [code, namedLanguage(code, localeName).name]),
          ),
        },
      };
    case 'quality':
      return {
        title: words.ruleQuality,
        values: {
          defaultLabel: words.bestQuality,
          options: new Map(QUALITIES.map((quality) => [quality, quality])),
        },
      };
    // Only the smallest comes as an option, since the largest first is what no value means.
    case 'fileSize':
      return {
        title: words.ruleFileSize,
        values: {
          defaultLabel: words.largestFirst,
          options: new Map([['small', words.smallestFirst]]),
        },
      };
    // Without values the rule shows as a plain row with nothing to choose.
    case 'sourcePriority':
      return { title: words.ruleSourcePriority };
    case 'confidence':
      return { title: words.ruleConfidence };
  }
}
