/*
 * Gathers the words of a native player in one flat record, from several groups of the app's texts
 * in the given language. Later entries replace earlier ones of the same name, so the hints for
 * guests have to stand after the player's own texts that they take the place of.
 */
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';

/** All words of a native player, by the names that it knows them by. */
export function nativePlayerLabels(
  locale: OrvyLocale,
  isSignedIn: boolean,
): Readonly<Record<string, string>> {
  const { common, player, channels, nativePlayer } = lookupOrvyL10n(locale);
  return {
    ...nativePlayer,
    // Guests have no favourites.
    ...(!isSignedIn && {
      liveBrowseHint: channels.zapOrWatch,
      liveSearchHint: channels.okToWatch,
    }),
    playerErrorRefused: player.refused,
    playerErrorUnreachable: player.unreachable,
    playerErrorGone: player.gone,
    playerErrorUnsupported: player.unsupportedFormat,
    playerErrorGeneric: player.unknown,
    playerErrorLastAttempt: player.lastAttempt,
    playerErrorTitle: player.errorTitle,
    playerChangeSource: player.changeSource,
    retry: common.retry,
    close: common.close,
    appLocaleTag: locale,
  };
}
