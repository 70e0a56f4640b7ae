import type { Bilingual } from '../../core/texts/text_table.ts';

/** What stands on the pages that are still to come. */
export const placeholderNames = {
  AboutPage: ['About Orvy', 'À propos d’Orvy'],
  AccountSettingsPage: ['Account', 'Compte'],
  AddSourceKindPage: ['New source', 'Nouvelle source'],
  AddSourcePage: ['Add a source', 'Ajouter une source'],
  AdvancedSettingsPage: ['Advanced', 'Avancé'],
  DeviceCodeSignInPage: ['Sign in with your phone', 'Connexion avec ton téléphone'],
  EditSourcePage: ['Edit the source', 'Modifier la source'],
  GuideSettingsPage: ['TV guides', 'Guides TV'],
  HomeScreen: ['Home', 'Accueil'],
  LanguageSettingsPage: ['Languages', 'Langues'],
  LegalSettingsPage: ['Legal information', 'Informations légales'],
  LiveGroupsSettingsPage: ['Channel groups', 'Groupes de chaînes'],
  LivePage: ['Live', 'Live'],
  MovieDetailsPage: ['Film', 'Film'],
  NextEpisodeSettingsPage: ['Next episode', 'Épisode suivant'],
  OnboardingProfilesPage: ['Your profiles', 'Tes profils'],
  OnboardingSourcesPage: ['Your sources', 'Tes sources'],
  PlaybackSettingsPage: ['Playback', 'Lecture'],
  PlayerRoute: ['Player', 'Lecteur'],
  PrivacySettingsPage: ['Privacy', 'Confidentialité'],
  ProfileEditorPage: ['Profile', 'Profil'],
  ProfileSelectionPage: ['Who is watching?', 'Qui regarde ?'],
  ProfileSelectionRoute: ['Who is watching?', 'Qui regarde ?'],
  RegisterPage: ['Create an account', 'Créer un compte'],
  SearchPage: ['Search', 'Recherche'],
  SeriesDetailsPage: ['Series', 'Série'],
  SettingsPage: ['Settings', 'Réglages'],
  SignInPage: ['Log in', 'Se connecter'],
  SimklSettingsPage: ['Simkl', 'Simkl'],
  SourceAddResultPage: ['Source added', 'Source ajoutée'],
  SourceDetailsPage: ['Source', 'Source'],
  SourcesPage: ['Sources', 'Sources'],
  StremioImportPage: ['Import from Stremio', 'Importer depuis Stremio'],
  UpdateRequiredPage: ['Update required', 'Mise à jour requise'],
  VideoSettingsPage: ['Video', 'Vidéo'],
} as const satisfies Record<string, Bilingual>;

export type PlaceholderName = keyof typeof placeholderNames;

type Links = readonly (readonly [location: string, name: PlaceholderName])[];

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
  SettingsPage: [
    ...TABS,
    ['/settings/account', 'AccountSettingsPage'],
    ['/settings/sources', 'SourcesPage'],
    ['/settings/live-groups', 'LiveGroupsSettingsPage'],
    ['/settings/playback', 'PlaybackSettingsPage'],
    ['/settings/simkl', 'SimklSettingsPage'],
    ['/settings/language', 'LanguageSettingsPage'],
    ['/settings/guide', 'GuideSettingsPage'],
    ['/settings/privacy', 'PrivacySettingsPage'],
    ['/settings/advanced', 'AdvancedSettingsPage'],
    ['/settings/legal', 'LegalSettingsPage'],
    ['/settings/about', 'AboutPage'],
  ],
  SourcesPage: [
    ['/settings/sources/add', 'AddSourcePage'],
    ['/settings/sources/import/stremio', 'StremioImportPage'],
  ],
  PlaybackSettingsPage: [
    ['/settings/playback/video', 'VideoSettingsPage'],
    ['/settings/playback/next-episode', 'NextEpisodeSettingsPage'],
  ],
  ProfileSelectionPage: [['/profiles/new', 'ProfileEditorPage']],
  ProfileSelectionRoute: [['/profiles/new', 'ProfileEditorPage']],
};
