/*
 * Holds the titles in English and French of the pages a placeholder can stand for, and the links
 * some of them offer. The keys of the titles form the type PlaceholderName, which the links are
 * checked against, so no link can lead to a page without a title.
 */
import type { Bilingual } from '../../core/texts/text_table.ts';

/** What stands on the pages that are still to come. */
export const placeholderNames = {
  AccountSettingsPage: ['Account', 'Compte'],
  DeviceCodeSignInPage: ['Sign in with your phone', 'Connexion avec ton téléphone'],
  HomeScreen: ['Home', 'Accueil'],
  LiveGroupsSettingsPage: ['Channel groups', 'Groupes de chaînes'],
  LivePage: ['Live', 'Live'],
  MovieDetailsPage: ['Film', 'Film'],
  OnboardingProfilesPage: ['Your profiles', 'Tes profils'],
  OnboardingSourcesPage: ['Your sources', 'Tes sources'],
  PlayerRoute: ['Player', 'Lecteur'],
  ProfileEditorPage: ['Profile', 'Profil'],
  ProfileSelectionPage: ['Who is watching?', 'Qui regarde ?'],
  ProfileSelectionRoute: ['Who is watching?', 'Qui regarde ?'],
  RegisterPage: ['Create an account', 'Créer un compte'],
  SearchPage: ['Search', 'Recherche'],
  SeriesDetailsPage: ['Series', 'Série'],
  SettingsPage: ['Settings', 'Réglages'],
  SignInPage: ['Log in', 'Se connecter'],
  UpdateRequiredPage: ['Update required', 'Mise à jour requise'],
} as const satisfies Record<string, Bilingual>;

/**
 * Follows the table: a new page needs only an entry there, and a removed one makes the links that
 * still name it fail to compile. This relies on satisfies, which keeps the keys literal where a
 * plain Record annotation would widen them to string.
 */
export type PlaceholderName = keyof typeof placeholderNames;

/**
 * The name supplies the text of the link, the location its target.
 */
type Links = readonly (readonly [location: string, name: PlaceholderName])[];

/**
 * Shared by three of the four pages it lists, so each of these also links to itself. The order
 * here is the order on the screen.
 */
const TABS: Links = [
  ['/home', 'HomeScreen'],
  ['/search', 'SearchPage'],
  ['/live', 'LivePage'],
  ['/settings', 'SettingsPage'],
];

/** Where such a page leads. */
export const placeholderLinks: Partial<Record<PlaceholderName, Links>> = {
  HomeScreen: TABS,
  SearchPage: TABS,
  LivePage: TABS,
  ProfileSelectionPage: [['/profiles/new', 'ProfileEditorPage']],
  ProfileSelectionRoute: [['/profiles/new', 'ProfileEditorPage']],
};
