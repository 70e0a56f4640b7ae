import type { AppSurface } from '../../core/environment/app_surface.ts';
import { languageAliasMap } from '../../core/languages/language_names.ts';
import type { AppSettings } from '../../core/settings/app_settings.ts';
import type { SortingRule } from '../../core/settings/sorting_rule.ts';
import type { NetworkKind } from '../../platform/host/device.ts';
import { languageForTag } from '../../titles/language/language_tags.ts';

/** For those who made no rules of their own. */
export const DEFAULT_RANKING_RULES: readonly SortingRule[] = [
  { criterion: 'language' },
  { criterion: 'quality' },
  { criterion: 'confidence' },
];

/** Titles tell some languages by other codes than the settings. */
const CODES_OF_TITLES = new Map([
  ['nb', 'no'],
  ['nn', 'no'],
  ['be', 'be_by'],
  ['my', 'my_mm'],
]);

type RankingSettings = Pick<
  AppSettings,
  'sortingRules' | 'adaptiveStreaming' | 'preferredAudioLanguageCode'
>;

type AdaptiveSettings = Pick<AppSettings, 'adaptiveStreaming'>;

/** The user's wishes as they hold on this device and its present network. */
export function rankingRulesFor(
  settings: RankingSettings | undefined,
  surface: AppSurface | undefined,
  networks: readonly NetworkKind[],
): readonly SortingRule[] {
  const { sortingRules, preferredAudioLanguageCode } = settings ?? {};
  const isAdapted = isAdaptive(settings, surface);
  const isCellular = savesMobileData(settings, surface, networks);
  const language = preferredLanguageOf(preferredAudioLanguageCode);
  return (sortingRules ?? DEFAULT_RANKING_RULES).map((rule) => {
    if (rule.criterion === 'language') return { ...rule, value: rule.value ?? language };
    if (rule.criterion === 'quality' && isAdapted) {
      return { ...rule, value: isCellular ? '720p' : '1080p' };
    }
    return rule.criterion === 'fileSize' && isCellular ? { ...rule, value: 'small' } : rule;
  });
}

/** Whether smaller streams are wanted for what they cost. */
export function savesMobileData(
  settings: AdaptiveSettings | undefined,
  surface: AppSurface | undefined,
  networks: readonly NetworkKind[],
): boolean {
  return isAdaptive(settings, surface) && hasMobileDataOnly(networks);
}

function isAdaptive(settings: AdaptiveSettings | undefined, surface: AppSurface | undefined) {
  return (settings?.adaptiveStreaming ?? true) && surface === 'mobile';
}

/** The language behind a setting, as titles have it. Only what is no code of a language is a tag: "vf", but not "uk". */
export function preferredLanguageOf(code: string | undefined): string | undefined {
  if (!code) return undefined;
  const language = languageAliasMap.get(code) ?? languageForTag(code) ?? code;
  return CODES_OF_TITLES.get(language) ?? language;
}

function hasMobileDataOnly(networks: readonly NetworkKind[]): boolean {
  return (
    networks.includes('mobile') && !networks.includes('wifi') && !networks.includes('ethernet')
  );
}
