/*
 * Gathers the app's screens under one namespace from which the route tables take them. Each
 * lazyScreen call pairs an export's name with an async loader that imports one module and hands
 * back one component of it, so the import runs only once that loader is called. The imports at the
 * top are of types alone and vanish when compiled, so they load no page. The namespace is also
 * read as a whole: shown_screen.ts turns the exports into a map from component to export name, so
 * renaming an export changes what it reports.
 */
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { TvPlayerScreenProps } from '../../native_player/tv_player/screen/tv_player_screen.tsx';
import type { ProfileEditorPageProps } from '../../screens/profiles/profile_editor_page.tsx';
import type { ProfileSelectionProps } from '../../screens/profiles/use_profile_selection.ts';
import type { SettingsPageProps } from '../../screens/settings/settings_page.tsx';
import type { SourceAddResultPageProps } from '../../screens/sources/add_result/source_add_result_page.tsx';
import type { DetailsRouteHint } from '../../screens/titles/details_route_hint.ts';
import { lazyScreen } from './lazy_screen.tsx';

/** What a location tells of a film or series. */
export interface TitleProps {
  readonly id: string;
  readonly provider: string;
  /**
   * Not optional but possibly undefined: whoever has no hint must say so, and can't leave it out
   * by oversight.
   */
  readonly hint: DetailsRouteHint | undefined;
}

/**
 * Shared by the details page and the edit page of a source. The settings routes fill the id
 * through parameter(), which falls back to the empty text, so the type alone doesn't promise a
 * usable id.
 */
interface SourceProps {
  readonly id: string;
}

/** Not loaded late: they are the first that people see. */
export { HomeScreen } from '../../screens/home/home_screen.tsx';
export { LegalAcceptanceStep } from '../../screens/onboarding/legal_acceptance_step.tsx';

/**
 * The first argument repeats the export's name, so a rename has to touch both or they drift apart.
 */
export const WelcomePage = lazyScreen('WelcomePage', async () => {
  // The path is a plain literal, which lets a bundler find the module at build time and split it
  // off. A path put together at run time would take that away.
  const module = await import('../../screens/onboarding/welcome_page.tsx');
  return module.WelcomePage;
});

export const SignInPage = lazyScreen('SignInPage', async () => {
  const module = await import('../../screens/account/sign_in_page.tsx');
  return module.SignInPage;
});
/**
 * Shares its module with SignInPage. A module is evaluated once, so whichever of the two loads
 * second gets the same module back and merely picks another export.
 */
export const RegisterPage = lazyScreen('RegisterPage', async () => {
  const module = await import('../../screens/account/sign_in_page.tsx');
  return module.RegisterPage;
});
export const DeviceCodeSignInPage = lazyScreen('DeviceCodeSignInPage', async () => {
  const module = await import('../../screens/account/device_code_sign_in_page.tsx');
  return module.DeviceCodeSignInPage;
});
export const OnboardingSourcesPage = lazyScreen('OnboardingSourcesPage', async () => {
  const module = await import('../../screens/onboarding/onboarding_sources_page.tsx');
  return module.OnboardingSourcesPage;
});
export const OnboardingProfilesPage = lazyScreen('OnboardingProfilesPage', async () => {
  const module = await import('../../screens/onboarding/onboarding_profiles_page.tsx');
  return module.OnboardingProfilesPage;
});
/**
 * The type argument states the props that the loaded component takes. It comes from a type import,
 * so naming it here doesn't load the page early.
 */
export const ProfileSelectionPage = lazyScreen<ProfileSelectionProps>(
  'ProfileSelectionPage',
  async () => {
    const module = await import('../../screens/profiles/profile_selection_page.tsx');
    return module.ProfileSelectionPage;
  },
);
/**
 * From the same module as ProfileSelectionPage, but without stated props, whereas that one asks
 * for ProfileSelectionProps.
 */
export const ProfileSelectionRoute = lazyScreen('ProfileSelectionRoute', async () => {
  const module = await import('../../screens/profiles/profile_selection_page.tsx');
  return module.ProfileSelectionRoute;
});
export const ProfileEditorPage = lazyScreen<ProfileEditorPageProps>(
  'ProfileEditorPage',
  async () => {
    const module = await import('../../screens/profiles/profile_editor_page.tsx');
    return module.ProfileEditorPage;
  },
);
export const UpdateRequiredPage = lazyScreen('UpdateRequiredPage', async () => {
  const module = await import('../../updates/update_required_page.tsx');
  return module.UpdateRequiredPage;
});

/**
 * A caller without a search text still has to pass one, such as the empty text, since initialQuery
 * is not optional.
 */
export const SearchPage = lazyScreen<{ readonly initialQuery: string }>('SearchPage', async () => {
  const module = await import('../../screens/search/search_page.tsx');
  return module.SearchPage;
});
export const LivePage = lazyScreen('LivePage', async () => {
  const module = await import('../../screens/live/live_page.tsx');
  return module.LivePage;
});
export const MovieDetailsPage = lazyScreen<TitleProps>('MovieDetailsPage', async () => {
  const module = await import('../../screens/details/movie_details_page.tsx');
  return module.MovieDetailsPage;
});
/**
 * Takes what a film's page takes and a season besides. The season may be left out altogether,
 * unlike the hint, which must be named even when undefined.
 */
export const SeriesDetailsPage = lazyScreen<TitleProps & { readonly season?: number }>(
  'SeriesDetailsPage',
  async () => {
    const module = await import('../../screens/details/series_details_page.tsx');
    return module.SeriesDetailsPage;
  },
);
/**
 * The request can be undefined, so the player's route has to cope with a location that brings
 * none.
 */
export const PlayerRoute = lazyScreen<{ readonly request: PlaybackRequest | undefined }>(
  'PlayerRoute',
  async () => {
    const module = await import('../../native_player/route/surface_player_route.tsx');
    // The one export here whose name differs from that in its module: SurfacePlayerRoute goes by
    // PlayerRoute among the routes and in shownScreens.
    return module.SurfacePlayerRoute;
  },
);
/** Plays over the pages, not among them. */
export const TvPlayerScreen = lazyScreen<TvPlayerScreenProps>('TvPlayerScreen', async () => {
  const module = await import('../../native_player/tv_player/screen/tv_player_screen.tsx');
  return module.TvPlayerScreen;
});

export const SettingsPage = lazyScreen<SettingsPageProps>('SettingsPage', async () => {
  const module = await import('../../screens/settings/settings_page.tsx');
  return module.SettingsPage;
});
/**
 * Reached in two ways: as the route "/settings/sources" and, through settingsPageOf, as a section
 * beside the list. Both use this same component, so a change to its props concerns both.
 */
export const SourcesPage = lazyScreen('SourcesPage', async () => {
  const module = await import('../../screens/sources/list/sources_page.tsx');
  return module.SourcesPage;
});
export const StremioImportPage = lazyScreen('StremioImportPage', async () => {
  const module = await import('../../screens/sources/stremio_import/stremio_import_page.tsx');
  return module.StremioImportPage;
});
export const AddSourcePage = lazyScreen('AddSourcePage', async () => {
  const module = await import('../../screens/sources/add_source_page.tsx');
  return module.AddSourcePage;
});
/**
 * The type is the raw path segment and not checked on the way: "/settings/sources/add/abc" gives
 * "abc". The page itself has to deal with a text that it doesn't know.
 */
export const AddSourceKindPage = lazyScreen<{ readonly type: string }>(
  'AddSourceKindPage',
  async () => {
    const module = await import('../../screens/sources/forms/add_source_kind_page.tsx');
    return module.AddSourceKindPage;
  },
);
/**
 * Its props come from two places: addResultProps reads the id and the args from the location, and
 * the route adds inOnboarding, which is false below "/settings".
 */
export const SourceAddResultPage = lazyScreen<SourceAddResultPageProps>(
  'SourceAddResultPage',
  async () => {
    const module = await import('../../screens/sources/add_result/source_add_result_page.tsx');
    return module.SourceAddResultPage;
  },
);
export const SourceDetailsPage = lazyScreen<SourceProps>('SourceDetailsPage', async () => {
  const module = await import('../../screens/sources/details/source_details_page.tsx');
  return module.SourceDetailsPage;
});
export const EditSourcePage = lazyScreen<SourceProps>('EditSourcePage', async () => {
  const module = await import('../../screens/sources/forms/edit_source_page.tsx');
  return module.EditSourcePage;
});
/**
 * Kept with the live screens, yet it is a section of the settings and has its route there.
 */
export const LiveGroupsSettingsPage = lazyScreen('LiveGroupsSettingsPage', async () => {
  const module = await import('../../screens/live/groups/live_groups_settings_page.tsx');
  return module.LiveGroupsSettingsPage;
});
export const PlaybackSettingsPage = lazyScreen('PlaybackSettingsPage', async () => {
  const module = await import('../../screens/settings/playback/playback_settings_page.tsx');
  return module.PlaybackSettingsPage;
});
/**
 * Nested below the playback route, so its location is "/settings/playback/video". It is no section
 * of its own in settingsPageOf.
 */
export const VideoSettingsPage = lazyScreen('VideoSettingsPage', async () => {
  const module = await import('../../screens/settings/playback/video_settings_page.tsx');
  return module.VideoSettingsPage;
});
export const NextEpisodeSettingsPage = lazyScreen('NextEpisodeSettingsPage', async () => {
  const module = await import('../../screens/settings/playback/next_episode_settings_page.tsx');
  return module.NextEpisodeSettingsPage;
});
/**
 * Also where "/settings/playback/audio" leads, by a redirect.
 */
export const LanguageSettingsPage = lazyScreen('LanguageSettingsPage', async () => {
  const module = await import('../../screens/settings/language/language_settings_page.tsx');
  return module.LanguageSettingsPage;
});
export const GuideSettingsPage = lazyScreen('GuideSettingsPage', async () => {
  const module = await import('../../screens/settings/guides/guide_settings_page.tsx');
  return module.GuideSettingsPage;
});
export const PrivacySettingsPage = lazyScreen('PrivacySettingsPage', async () => {
  const module = await import('../../screens/settings/privacy_settings_page.tsx');
  return module.PrivacySettingsPage;
});
/**
 * Also where "/settings/preferences" leads, by a redirect.
 */
export const AdvancedSettingsPage = lazyScreen('AdvancedSettingsPage', async () => {
  const module = await import('../../screens/settings/advanced/advanced_settings_page.tsx');
  return module.AdvancedSettingsPage;
});
export const AboutPage = lazyScreen('AboutPage', async () => {
  const module = await import('../../screens/settings/about/about_page.tsx');
  return module.AboutPage;
});
export const AccountSettingsPage = lazyScreen('AccountSettingsPage', async () => {
  const module = await import('../../screens/account/settings/account_settings_page.tsx');
  return module.AccountSettingsPage;
});
/**
 * Has a route but no entry among the section pages, so settingsPageOf can't return it.
 */
export const LegalSettingsPage = lazyScreen('LegalSettingsPage', async () => {
  const module = await import('../../screens/settings/about/legal_settings_page.tsx');
  return module.LegalSettingsPage;
});
export const SimklSettingsPage = lazyScreen('SimklSettingsPage', async () => {
  const module = await import('../../screens/settings/simkl/simkl_settings_page.tsx');
  return module.SimklSettingsPage;
});
