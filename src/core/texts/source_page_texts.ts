/*
 * Supplies the wording for a source's whole course: choosing a kind, filling in the form, waiting
 * for the check, seeing the outcome, and later editing, switching off or deleting. Entries are
 * pairs, English first and French second, and functions fill in a name or a time. One sentence
 * leans on another table: sourcesDescription names the Advanced page, labelled by
 * settingsTexts.advanced, so renaming that label has to reach this sentence in both languages. The
 * rule told in invalidUrl isn't checked here. Labels such as save are held separately, so changing
 * them leaves other tables as they are.
 */
import type { Bilingual } from './text_table.ts';

/** The pages on which people add, edit and watch over their sources. */
export const sourcePageTexts = {
  sources: ['Sources', 'Sources'],
  sourcesDescription: [
    'Where your channels, films and series come from. For their order to count in the choice of streams, add it in Advanced.',
    'D’où viennent tes chaînes, films et séries. Pour que leur ordre compte dans le choix des flux, ajoute-le dans Avancé.',
  ],
  noSources: ['Bring your television', 'Apporte ta télévision'],
  noSourcesDetail: [
    'Add an account, a playlist or an addon, and your channels and films appear here.',
    'Ajoute un compte, une playlist ou un addon : tes chaînes et tes films apparaîtront ici.',
  ],
  add: ['Add a source', 'Ajouter une source'],
  guides: ['TV guides', 'Guides TV'],
  guidesDetail: ['What runs on your channels, and when', 'Ce qui passe sur tes chaînes, et quand'],
  // The name follows the verb directly, without quotes: 'Home' gives 'Use Home' and 'Utiliser
  // Home'. The form marks the name as optional, and an empty one would leave 'Use ' with nothing
  // after it, so a fallback name has to be settled before this call.
  sourceInUse: (name: string): Bilingual => [`Use ${name}`, `Utiliser ${name}`],

  xtream: ['Xtream Codes', 'Xtream Codes'],
  xtreamDetail: [
    'An account with server, username and password',
    'Un compte avec serveur, identifiant et mot de passe',
  ],
  m3u: ['Playlist', 'Playlist'],
  m3uDetail: ['The address of an M3U list', 'L’adresse d’une liste M3U'],
  stremio: ['Addon', 'Addon'],
  stremioDetail: ['The address of a Stremio addon', 'L’adresse d’un addon Stremio'],
  import: ['Import from Stremio', 'Importer depuis Stremio'],
  importDetail: [
    'Brings the addons of your Stremio account',
    'Récupère les addons de ton compte Stremio',
  ],

  off: ['Off', 'Désactivée'],
  ready: ['Ready', 'Prête'],
  notReadYet: ['Not read yet', 'Pas encore lue'],
  beingRead: ['Being read…', 'Analyse en cours…'],
  waitsForPlayback: ['Waits while you watch', 'Attend la fin de ta lecture'],
  waitsForProvider: ['Your provider is busy', 'Ton fournisseur est occupé'],
  // The time is text that is already formatted, and both halves get the same one: '14:30' gives
  // 'next try at 14:30' and 'nouvel essai à 14:30'. A 12-hour form would show up in the French
  // half as well. The entry waitsForProvider says the same without a time and fits when none is
  // known.
  waitsUntil: (time: string): Bilingual => [
    `Your provider is busy, next try at ${time}`,
    `Ton fournisseur est occupé, nouvel essai à ${time}`,
  ],

  needed: ['Please fill this in.', 'Remplis ce champ.'],
  invalidUrl: [
    'Invalid URL: it must start with http:// or https://',
    'URL invalide : elle doit commencer par http:// ou https://',
  ],
  name: ['Name (optional)', 'Nom (facultatif)'],
  serverUrl: ['Server', 'Serveur'],
  username: ['Username', 'Identifiant'],
  password: ['Password', 'Mot de passe'],
  playlistUrl: ['Address of the playlist', 'Adresse de la playlist'],
  addonUrl: ['Address of the addon', 'Adresse de l’addon'],
  xtreamName: ['My Xtream source', 'Ma source Xtream'],
  m3uName: ['My M3U', 'Mon M3U'],
  addNow: ['Add', 'Ajouter'],
  save: ['Save', 'Enregistrer'],
  edit: ['Edit', 'Modifier'],
  // Uses the verbs of edit with the name added. The two aren't linked in code, so a change of
  // wording there has to be repeated here.
  editTitle: (name: string): Bilingual => [`Edit ${name}`, `Modifier ${name}`],
  suggestion: ['This is an Xtream account', 'C’est un compte Xtream'],
  suggestionDetail: [
    'Added as one, it also brings films, series and a guide.',
    'Ajouté comme tel, il apporte aussi films, séries et guide.',
  ],
  acceptSuggestion: ['Add as Xtream', 'Ajouter en Xtream'],
  declineSuggestion: ['Keep the playlist', 'Garder la playlist'],

  notFound: ['Source not found', 'Source introuvable'],
  notFoundDetail: ['It may have been deleted.', 'Elle a peut-être été supprimée.'],
  toSources: ['My sources', 'Mes sources'],

  checking: ['Asking your source…', 'Ta source est interrogée…'],
  checkingDetail: [
    'Large ones take a minute. You can leave this page at any time.',
    'Les plus grandes prennent une minute. Tu peux quitter cette page quand tu veux.',
  ],
  added: ['Your source is ready', 'Ta source est prête'],
  addedDetail: ['Here is what it brings.', 'Voici ce qu’elle apporte.'],
  addedSingleDevice: [
    'Your provider allows one device at a time, so it plays on one only.',
    'Ton fournisseur autorise un appareil à la fois : elle n’est lue que sur un seul.',
  ],
  empty: ['Nothing to play', 'Rien à lire'],
  emptyDetail: [
    'Your source answers, but it holds no channels, films or series.',
    'Ta source répond, mais ne contient ni chaîne, ni film, ni série.',
  ],
  readingFailed: ['Reading your source failed', 'La lecture de ta source a échoué'],
  stillReading: ['Almost there', 'Presque fini'],
  stillReadingDetail: [
    'Your source is still being read in the background. Its titles appear as they come.',
    'Ta source est encore analysée en arrière-plan. Ses titres apparaissent au fur et à mesure.',
  ],
  notUsable: ['Your source can’t be used yet', 'Ta source n’est pas encore utilisable'],
  continue: ['Continue', 'Continuer'],
  openSource: ['Open the source', 'Ouvrir la source'],
  tryAnother: ['Try another source', 'Essayer une autre source'],
  films: ['Films', 'Films'],
  series: ['Series', 'Séries'],
  channels: ['Channels', 'Chaînes'],

  active: ['Use this source', 'Utiliser cette source'],
  activeDetail: [
    'Off, its channels and titles disappear, and it can come back at any time.',
    'Désactivée, ses chaînes et titres disparaissent ; elle peut revenir à tout moment.',
  ],
  canBeUsed: [
    'It answers now: switch it on, and its channels and titles appear.',
    'Elle répond maintenant : active-la, et ses chaînes et titres apparaîtront.',
  ],
  singleDevice: ['Single-device source', 'Source mono-écran'],
  singleDeviceDetail: [
    'Plays on one of your devices at a time.',
    'Lue sur un seul de tes appareils à la fois.',
  ],
  lastCheck: ['Last check', 'Dernière vérification'],
  lastIndex: ['Last read', 'Dernière analyse'],
  never: ['Never', 'Jamais'],
  syncCatalog: ['Sync catalog', 'Synchroniser le catalogue'],
  refreshEpg: ['Refresh EPG', "Actualiser l'EPG"],
  delete: ['Delete', 'Supprimer'],
  deleteQuestion: ['Delete this source?', 'Supprimer cette source ?'],
  // Only builds the sentence; deleting is up to the caller. In French 'supprimées' agrees with 'La
  // source' and 'ses données', both feminine, so the sentence holds for every name. The name
  // stands unquoted between the words: 'Home' reads 'The source Home and its indexed data'. This
  // is the entry that says the loss is permanent, since deleteQuestion holds only the short
  // question.
  deleteMessage: (name: string): Bilingual => [
    `The source ${name} and its indexed data will be permanently deleted.`,
    `La source ${name} et ses données indexées seront supprimées définitivement.`,
  ],
} as const;
