/*
 * Turns the viewer's settings into the ordered rules that streams are ranked by, filling in values
 * that depend on language, surface and networks. The rules keep their number and order; changed
 * ones are copies, so neither the settings nor the shared defaults are altered. Both exported
 * functions go through the same checks, so the ranking and savesMobileData agree on when mobile
 * data counts.
 */
import type { AppSurface } from '../../core/environment/app_surface.ts';
import type { AppSettings } from '../../core/settings/app_settings.ts';
import type { SortingRule } from '../../core/settings/sorting_rule.ts';
import type { NetworkKind } from '../../platform/host/device.ts';
import { preferredLanguageOf } from '../../titles/language/preferred_language.ts';

/** For those who made no rules of their own. */
export const DEFAULT_RANKING_RULES: readonly SortingRule[] = [
  { criterion: 'language' },
  { criterion: 'quality' },
  { criterion: 'confidence' },
];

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
  // Only missing rules bring the defaults: a saved empty list stays empty.
  return (sortingRules ?? DEFAULT_RANKING_RULES).map((rule) => {
    if (rule.criterion === 'language') return { ...rule, value: rule.value ?? language };
    if (rule.criterion === 'quality' && isAdapted) {
      // Replaces even a quality that the rule had: on the mobile surface ['mobile'] gives 720p,
      // ['mobile', 'wifi'] gives 1080p.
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
  // Unset counts as switched on, but an unknown surface does not count as mobile.
  return (settings?.adaptiveStreaming ?? true) && surface === 'mobile';
}

function hasMobileDataOnly(networks: readonly NetworkKind[]): boolean {
  // An empty list is false, too.
  return (
    networks.includes('mobile') && !networks.includes('wifi') && !networks.includes('ethernet')
  );
}
