/*
 * Gathers what a native player needs to draw the app's side rail: destinations with labels in the
 * app's language, the active profile, and the visual tokens. All of it is read when the function
 * is called, so a change of language or profile shows only in a spec built afterwards.
 */
import { activeProfileProvider } from '../../account/profiles/profile_session.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { shellDestinations } from '../../orvy_design/shells/shell_destinations.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { NativeAppRailSpec, NativeRailProfile } from '../payload/native_app_rail_spec.ts';
import { railAvatarPathProvider, storeRailAvatar } from '../rail_avatar.ts';
import { nativeRailVisualTokens } from './rail_visual_tokens.ts';

/** Of the icon font that platforms bring. */
const ICON_CODE_POINTS: Readonly<Record<string, number>> = {
  '/home': 0xf107,
  '/search': 0xe567,
  '/live': 0xf16f,
  '/settings': 0xf36e,
};

/** The app's side rail as a native player shows it over a channel. */
export async function buildNativeAppRailSpec(providers: Reader): Promise<NativeAppRailSpec> {
  // Read once and handed to each destination's label function. For the path "/live" the id becomes
  // "live" and the entry is selected; a path without an icon gets code point 0.
  const texts = lookupOrvyL10n(providers.read(appLocaleProvider));
  return {
    destinations: shellDestinations.map(({ path, label }) => ({
      id: path.slice(1),
      label: label(texts),
      path,
      selected: path === '/live',
      iconCodePoint: ICON_CODE_POINTS[path] ?? 0,
    })),
    profile: await buildNativeRailProfile(providers),
    spec: nativeRailVisualTokens(),
  };
}

async function buildNativeRailProfile(providers: Reader): Promise<NativeRailProfile | undefined> {
  const label = providers.read(activeProfileProvider)?.name;
  // Whoever opens a channel has had the picture made already.
  const avatarPngPath =
    providers.read(railAvatarPathProvider) ?? (await storeRailAvatar(providers));
  // Either part is enough for a profile. Only when both are missing is the tile left out.
  if (label === undefined && avatarPngPath === undefined) return undefined;
  return { label, avatarPngPath, path: '/profiles/select' };
}
