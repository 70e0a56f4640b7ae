/*
 * Supplies the labels, explanations and questions of the settings as pairs, English first and
 * French second. A few entries are functions that put a count, a choice, a typed word or a version
 * into both halves. Some wording depends on other entries: adaptedOnPhone quotes the label held in
 * adaptiveStreaming, so the two have to change together in both languages. The reset wording
 * exists in an account form and a guest form, such as resetMessage and resetGuestMessage. The
 * table doesn't choose between them: the caller does, and the guest form says that nothing can be
 * restored.
 */
import type { Bilingual } from './text_table.ts';

/** The pages of the settings. */
export const settingsTexts = {
  account: ['Account', 'Compte'],
  guest: ['Guest', 'Invité'],
  sources: ['Sources', 'Sources'],
  noChannels: ['No channels yet', 'Pas encore de chaînes'],
  // Returns whole phrases per case instead of gluing a noun to the number, because the noun and
  // the word that agrees with it change together: 'groupe affiché' against 'groupes affichés'. The
  // cases are tested as zero, one, then the rest, so 0 gives 'No group shown', 1 gives '1 group
  // shown' and 5 gives '5 groups shown'. The count is expected to be a whole number from zero up;
  // a negative one or a fraction would drop into the plural case.
  groupsShown: (count: number): Bilingual => {
    // Zero needs its own case for the sake of French too: 'aucun' takes the singular, so the
    // phrase differs from the plural one in its noun and its ending, not just in the number.
    if (count === 0) return ['No group shown', 'Aucun groupe affiché'];
    // Zero has already returned here, so this only separates one from the rest. The return type
    // Bilingual checks both arms; unannotated, the arrays would be inferred as string[] and lose
    // their length, since the const assertion on the table doesn't reach into functions.
    return count === 1
      ? ['1 group shown', '1 groupe affiché']
      : [`${count} groups shown`, `${count} groupes affichés`];
  },
  playback: ['Playback', 'Lecture'],
  language: ['Language', 'Langue'],
  privacy: ['Privacy', 'Confidentialité'],
  advanced: ['Advanced', 'Avancé'],
  about: ['About', 'À propos'],

  playbackDescription: [
    'How films, episodes and channels play.',
    'Comment films, épisodes et chaînes sont lus.',
  ],
  quality: ['Quality', 'Qualité'],
  adaptiveStreaming: ['Adapt to the connection', 'S’adapter à la connexion'],
  adaptiveStreamingDetail: [
    'On a phone, streams are chosen to suit its screen and network.',
    'Sur un téléphone, les flux sont choisis selon l’écran et le réseau.',
  ],
  surroundSound: ['Surround sound', 'Son multicanal'],
  surroundSoundDetail: [
    'Hands the sound on as it is, for an amplifier or a soundbar.',
    'Transmet le son tel quel à un ampli ou une barre de son.',
  ],
  video: ['Picture', 'Image'],
  videoFit: ['Format of the picture', 'Format de l’image'],
  fit: ['Whole picture', 'Image entière'],
  fitDetail: [
    'With bars where the screen has another shape.',
    'Avec des bandes si l’écran a une autre forme.',
  ],
  zoom: ['Fill the screen', 'Remplir l’écran'],
  zoomDetail: ['Cuts off what sticks out.', 'Coupe ce qui dépasse.'],
  stretch: ['Stretch', 'Étirer'],
  stretchDetail: ['Fills the screen, but distorts.', 'Remplit l’écran, mais déforme.'],
  decoder: ['Decoding', 'Décodage'],
  decoderAuto: ['Automatic', 'Automatique'],
  decoderAutoDetail: [
    'The best that works on this device.',
    'Le meilleur choix pour cet appareil.',
  ],
  decoderHardware: ['Hardware', 'Matériel'],
  decoderHardwareDetail: ['Saves power and runs cooler.', 'Économise l’énergie et chauffe moins.'],
  decoderSoftware: ['Software', 'Logiciel'],
  decoderSoftwareDetail: [
    'For pictures with wrong colours or blocks.',
    'Si l’image a des couleurs fausses ou des blocs.',
  ],

  nextEpisode: ['Next episode', 'Épisode suivant'],
  // One string serves both halves, so `choice` has to be in the language of the half that is
  // shown. Passing 'At the end' gives 'Next episode: At the end', but also 'Épisode suivant : At
  // the end'. For a French screen, the French half of an entry such as atEnd or neverNext is the
  // matching argument. The function doesn't check that the text is one of these.
  nextEpisodeStarts: (choice: string): Bilingual => [
    `Next episode: ${choice}`,
    `Épisode suivant : ${choice}`,
  ],
  nextEpisodeDescription: [
    'When the next episode starts by itself.',
    'Quand l’épisode suivant démarre tout seul.',
  ],
  atEnd: ['At the end', 'À la fin'],
  atEndDetail: ['After the closing credits.', 'Après le générique.'],
  beforeEnd: ['Before the end', 'Avant la fin'],
  beforeEndDetail: ['Skips the closing credits.', 'Passe le générique.'],
  neverNext: ['Never', 'Jamais'],
  neverNextDetail: ['You start it yourself.', 'Tu le lances toi-même.'],
  howLongBefore: ['How long before', 'Combien de temps avant'],

  languageDescription: [
    'What Orvy speaks, and what you like to hear.',
    'La langue d’Orvy, et celle que tu préfères entendre.',
  ],
  appLanguage: ['Orvy speaks', 'Langue d’Orvy'],
  deviceLanguage: ['Language of the device', 'Langue de l’appareil'],
  audioLanguage: ['Preferred audio', 'Audio préféré'],
  noAudioLanguage: ['Same as Orvy', 'Comme Orvy'],
  findLanguage: ['Find a language', 'Chercher une langue'],
  // Repeats the typed text as it came, without trimming or escaping: 'Klin' gives 'No language is
  // called “Klin”.' An empty string would leave the quotes empty, so the sentence makes sense only
  // once something was typed. The quotation marks differ by language and belong to the templates,
  // so the argument comes without them.
  noLanguageFound: (typed: string): Bilingual => [
    `No language is called “${typed}”.`,
    `Aucune langue ne s’appelle « ${typed} ».`,
  ],
  subtitles: ['Subtitles', 'Sous-titres'],
  subtitlesOff: ['Off', 'Désactivés'],
  subtitlesOnForeignAudio: ['With foreign audio', 'Si l’audio est étranger'],
  subtitlesOnForeignAudioDetail: [
    'When a film isn’t spoken in your language.',
    'Quand un film n’est pas dans ta langue.',
  ],

  privacyDescription: [
    'What Orvy sends, and what it shows.',
    'Ce qu’Orvy envoie, et ce qu’il affiche.',
  ],
  crashReports: ['Crash reports', 'Rapports d’erreur'],
  crashReportsDetail: [
    'Tell the maker what went wrong, without addresses, names or passwords.',
    'Disent au développeur ce qui a échoué, sans adresses, noms ni mots de passe.',
  ],
  audienceMeasurement: ['Usage figures', 'Mesures d’usage'],
  audienceMeasurementDetail: [
    'Which functions are used, never what is watched.',
    'Quelles fonctions servent, jamais ce qui est regardé.',
  ],
  content: ['Content', 'Contenu'],
  adultContent: ['Adult content', 'Contenu pour adultes'],
  adultContentDetail: [
    'Shows the channels and groups that are meant for adults.',
    'Affiche les chaînes et groupes réservés aux adultes.',
  ],
  sharesBoth: ['Reports and usage shared', 'Rapports et usage partagés'],
  sharesReports: ['Crash reports shared', 'Rapports d’erreur partagés'],
  sharesUsage: ['Usage shared', 'Usage partagé'],
  sharesNothing: ['Nothing shared', 'Rien n’est partagé'],

  ranking: ['Choice of streams', 'Choix des flux'],
  rankingDetail: [
    'When a title has several streams, the first of these decides, then the next.',
    'Quand un titre a plusieurs flux, le premier critère décide, puis le suivant.',
  ],
  defaultRanking: ['Default order', 'Ordre par défaut'],
  ownRanking: ['Your own order', 'Ton propre ordre'],
  noRanking: [
    'No rules: streams stay in the order of their names.',
    'Aucun critère : les flux restent dans l’ordre de leurs noms.',
  ],
  backToDefault: ['Back to the default', 'Revenir par défaut'],
  ruleLanguage: ['Language', 'Langue'],
  ruleQuality: ['Quality', 'Qualité'],
  ruleFileSize: ['File size', 'Taille du fichier'],
  ruleSourcePriority: ['Order of your sources', 'Ordre de tes sources'],
  ruleConfidence: ['Best match', 'Meilleure correspondance'],
  bestQuality: ['Best first', 'La meilleure d’abord'],
  largestFirst: ['Largest first', 'Les plus gros d’abord'],
  smallestFirst: ['Smallest first', 'Les plus petits d’abord'],
  preferredAudioFirst: ['Preferred audio', 'Audio préféré'],
  adaptedOnPhone: [
    'While “Adapt to the connection” is on, a phone sets quality and file size by itself.',
    'Tant que « S’adapter à la connexion » est actif, un téléphone règle lui-même la qualité et la taille.',
  ],

  userAgent: ['Name of the player', 'Nom du lecteur'],
  userAgentDetail: [
    'Your sources are told this name. Some only answer players they know.',
    'Tes sources reçoivent ce nom. Certaines ne répondent qu’aux lecteurs connus.',
  ],
  save: ['Save', 'Enregistrer'],
  saved: ['Saved', 'Enregistré'],

  maintenance: ['Maintenance', 'Maintenance'],
  resetLocalData: ['Reset local data', 'Réinitialiser les données locales'],
  resetLocalDataDetail: [
    'Deletes what this device keeps, then restores it from your account.',
    'Supprime ce que garde cet appareil, puis le restaure depuis ton compte.',
  ],
  resetGuestDataDetail: [
    'Deletes what this device keeps, your sources included.',
    'Supprime ce que garde cet appareil, tes sources comprises.',
  ],
  resetQuestion: ['Reset local data?', 'Réinitialiser les données locales ?'],
  resetMessage: [
    'Everything that this device keeps is deleted and restored from your account. Nothing plays until that is done.',
    'Tout ce que garde cet appareil est supprimé, puis restauré depuis ton compte. Rien n’est lisible entre-temps.',
  ],
  resetGuestMessage: [
    'Without an account nothing can be restored: your sources will be gone for good.',
    'Sans compte, rien ne peut être restauré : tes sources seront définitivement perdues.',
  ],
  reset: ['Reset', 'Réinitialiser'],
  resetDone: ['Local data reset and restored', 'Données locales réinitialisées et restaurées'],
  resetGuestDone: ['Local data reset', 'Données locales réinitialisées'],
  resetOffline: [
    "Local data reset. Your data will return once you're back online.",
    'Données locales réinitialisées. Tes données reviendront une fois en ligne.',
  ],
  rebuild: ['Rebuild catalogue & search', 'Reconstruire le catalogue et la recherche'],
  rebuildDetail: [
    'Reads all sources and guides anew. Helps when titles are missing.',
    'Relit toutes les sources et tous les guides. Utile s’il manque des titres.',
  ],
  rebuildQuestion: ['Rebuild catalogue & search?', 'Reconstruire le catalogue et la recherche ?'],
  rebuildMessage: [
    'All sources are read anew. Until then titles and channels are missing.',
    'Toutes les sources sont relues. D’ici là, des titres et des chaînes manqueront.',
  ],
  rebuildConfirm: ['Rebuild', 'Reconstruire'],
  rebuildDone: ['Catalogue & search rebuilt', 'Catalogue et recherche reconstruits'],
  maintenanceFailed: [
    'Maintenance failed. Please try again.',
    'Échec de la maintenance. Réessaie.',
  ],

  // 'Version' is the same word in both languages, so both halves come out equal. The pair is still
  // built, so this entry can be read by index like its neighbours. '2.1' gives 'Version 2.1'; the
  // word is added here, so passing 'v2.1' would give 'Version v2.1'.
  version: (version: string): Bilingual => [`Version ${version}`, `Version ${version}`],
  // Both parts are strings, so a version such as '1.10' keeps its final zero and a build with
  // leading zeros keeps them. '1.10' and '42' give 'Version 1.10, build 42'. An empty build would
  // still print ', build ', so version is the entry to use when there is none.
  versionAndBuild: (version: string, build: string): Bilingual => [
    `Version ${version}, build ${build}`,
    `Version ${version}, build ${build}`,
  ],
  aboutOrvy: [
    'The player for your own sources. Orvy hosts and sells no content.',
    'Le lecteur pour tes propres sources. Orvy n’héberge et ne vend aucun contenu.',
  ],
  community: ['Community', 'Communauté'],
  communityDetail: [
    'Ask questions and hear what is new.',
    'Pose tes questions et suis les nouveautés.',
  ],
  communityScan: ['Scan this with your phone.', 'Scanne ceci avec ton téléphone.'],
  legal: ['Terms and privacy', 'Conditions et confidentialité'],
} as const;
