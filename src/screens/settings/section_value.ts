/*
 * Gathers the short texts that stand under the sections in the settings list. The hook subscribes
 * to the settings, the session, the sources, the live index and the Simkl link, and small helpers
 * turn the less simple states into words. Values that have not arrived come through as undefined,
 * and each of them has an answer here, so the list can be drawn before everything has loaded.
 */
import { simklConnectionProvider } from '../../account/simkl/simkl_connection_notifier.ts';
import type { SimklConnectionState } from '../../account/simkl/simkl_connection_state.ts';
import { AppRuntimeInfo } from '../../core/environment/app_runtime_info.ts';
import { signedInSessionProvider } from '../../core/session/account_session.ts';
import type { AppSettings } from '../../core/settings/app_settings.ts';
import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import type { LiveCatalogIndex } from '../../live/groups/live_catalog_index.ts';
import { liveCatalogIndexProvider } from '../../live/groups/live_catalog_index_provider.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { sourcesWithIndexProblemsProvider } from '../../sources/problems/sources_with_index_problems.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { localeName } from './language/locale_name.ts';
import { NextEpisodeChoice } from './playback/next_episode_choice.ts';
import type { SettingsSection } from './settings_sections.ts';
import { useAppSettings } from './use_app_settings.ts';

/** How each section stands, in few words; none where there is nothing to tell. */
export function useSectionValues(): Partial<Record<SettingsSection, string>> {
  const texts = useTexts();
  const settings = useAppSettings();
  // The selectors cut each provider down to the part that is shown. Without a session or a loaded
  // value the email is undefined, and the account reads as a guest.
  const email = useProvider(signedInSessionProvider, ({ value }) => value?.user.email);
  const sourceCount = useProvider(sourcesNotifierProvider, ({ value }) => value?.length);
  // Problems outrank the count: with 3 sources and one in this list, the row says that a look is
  // needed and not how many there are.
  const hasProblems = useProvider(sourcesWithIndexProblemsProvider, ({ length }) => length > 0);
  const liveIndex = useProvider(liveCatalogIndexProvider, ({ value }) => value);
  const simkl = useProvider(simklConnectionProvider, ({ value }) => value);
  const { version = '' } = AppRuntimeInfo;
  const { sourceStatus, settings: words } = texts;
  // A live index that is still undefined leaves its section without a text, which the Partial in
  // the return type allows. The next episode label is lowercased because it is set into a longer
  // phrase.
  return {
    account: email ?? words.guest,
    sources: hasProblems ? sourceStatus.needLook : sourceStatus.sourceCount(sourceCount ?? 0),
    liveGroups: liveIndex && liveGroupsValue(texts, liveIndex),
    playback: words.nextEpisodeStarts(
      NextEpisodeChoice.label(texts, NextEpisodeChoice.of(settings)).toLowerCase(),
    ),
    simkl: simklValue(texts, simkl),
    language: localeName(texts, settings.localeOverride),
    privacy: privacyValue(texts, settings),
    advanced: settings.sortingRules ? words.ownRanking : words.defaultRanking,
    about: words.version(version),
  };
}

function liveGroupsValue(
  { settings: words }: OrvyL10n,
  { hasChannels, groups }: LiveCatalogIndex,
): string {
  // Having channels and having groups are asked separately: channels with an empty list of groups
  // give the text for 0 groups, not the one for no channels.
  return hasChannels ? words.groupsShown(groups.length) : words.noChannels;
}

function simklValue({ simkl: words }: OrvyL10n, state: SimklConnectionState | undefined): string {
  // Whatever is not connected reads the same here, be it undefined, connecting, waiting for a PIN
  // or failed; the Simkl page tells these apart.
  if (state?.kind !== 'connected') return words.connectDetail;
  const { needsReauth, userName } = state.connection;
  // The need to reconnect comes before the name. With || an empty name also falls back to the
  // plain word for connected, which ?? would not do.
  return needsReauth ? words.reconnectionNeeded : userName || words.connected;
}

function privacyValue(
  { settings: words }: OrvyL10n,
  { crashReports, audienceMeasurement }: AppSettings,
): string {
  // Two switches make four answers: both on, reports alone, usage alone, nothing.
  if (crashReports) return audienceMeasurement ? words.sharesBoth : words.sharesReports;
  return audienceMeasurement ? words.sharesUsage : words.sharesNothing;
}
