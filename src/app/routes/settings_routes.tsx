/*
 * Maps locations below "/settings" to screens, and settings sections to the same screens for the
 * wide layout. Paths are relative to their parent, so 'edit' inside ':id' inside 'sources' stands
 * for "/settings/sources/7/edit" with the id "7", while redirects name their target in full. Among
 * the sources, the literal 'add' stands ahead of ':id', a pattern that would fit the same segment.
 */
import type { ComponentType, ReactNode } from 'react';
import type { Route, RouterState } from '../../platform/navigator/route.ts';
import type { SettingsSection } from '../../screens/settings/settings_sections.ts';
import { SourceAddResultArgs } from '../../screens/sources/source_add_result_args.ts';
import * as screens from './screens.tsx';
import { parameter, slideRoute } from './slide_route.tsx';

/** What a new source's page gets of its location. */
export function addResultProps(state: RouterState) {
  // Leaves out inOnboarding, which the caller adds to suit its own place. The id is in the path,
  // but the args travel in the location's extra, outside the path.
  return { id: parameter(state, 'id'), args: SourceAddResultArgs.of(state.extra) };
}

/** All pages below "/settings". */
export const settingsRoutes: readonly Route[] = [
  slideRoute('sources', () => <screens.SourcesPage />, [
    slideRoute('import/stremio', () => <screens.StremioImportPage />),
    slideRoute('add', () => <screens.AddSourcePage />, [
      slideRoute(':type', (state) => <screens.AddSourceKindPage type={parameter(state, 'type')} />),
    ]),
    slideRoute('add-result/:id', (state) => (
      <screens.SourceAddResultPage {...addResultProps(state)} inOnboarding={false} />
    )),
    slideRoute(':id', (state) => <screens.SourceDetailsPage id={parameter(state, 'id')} />, [
      slideRoute('edit', (state) => <screens.EditSourcePage id={parameter(state, 'id')} />),
    ]),
  ]),
  slideRoute('live-groups', () => <screens.LiveGroupsSettingsPage />),
  slideRoute('playback', () => <screens.PlaybackSettingsPage />, [
    { path: 'audio', redirect: '/settings/language' },
    slideRoute('video', () => <screens.VideoSettingsPage />),
    slideRoute('next-episode', () => <screens.NextEpisodeSettingsPage />),
  ]),
  slideRoute('language', () => <screens.LanguageSettingsPage />),
  slideRoute('guide', () => <screens.GuideSettingsPage />),
  slideRoute('privacy', () => <screens.PrivacySettingsPage />),
  slideRoute('advanced', () => <screens.AdvancedSettingsPage />),
  slideRoute('about', () => <screens.AboutPage />),
  { path: 'preferences', redirect: '/settings/advanced' },
  slideRoute('account', () => <screens.AccountSettingsPage />),
  slideRoute('legal', () => <screens.LegalSettingsPage />),
  slideRoute('simkl', () => <screens.SimklSettingsPage />),
];

/**
 * The Record type demands a page for each SettingsSection, so a new section fails to compile until
 * it has one here. The values are components, not elements, so nothing is rendered before a
 * section is chosen.
 */
const sectionPages: Readonly<Record<SettingsSection, ComponentType>> = {
  account: screens.AccountSettingsPage,
  sources: screens.SourcesPage,
  liveGroups: screens.LiveGroupsSettingsPage,
  playback: screens.PlaybackSettingsPage,
  simkl: screens.SimklSettingsPage,
  language: screens.LanguageSettingsPage,
  privacy: screens.PrivacySettingsPage,
  advanced: screens.AdvancedSettingsPage,
  about: screens.AboutPage,
};

/** What a wide desktop shows beside the list of the settings. */
export function settingsPageOf(section: SettingsSection): ReactNode {
  // The capital letter matters: JSX takes a lower-case name for an HTML tag and would not use the
  // variable.
  const Page = sectionPages[section];
  return <Page />;
}
