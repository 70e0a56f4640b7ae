/*
 * Supplies the wording for linking Simkl, from the offer to connect through the PIN steps to the
 * sync options and results. Entries are English and French pairs, or functions that build one from
 * a count, a time or a reason. The questions offerExport and offerImport ask before a transfer,
 * while exported and imported report how many entries it moved, so the two groups treat zero
 * differently. No state is kept here: whether connected, connectedLegacy or reconnectionNeeded
 * applies is up to the caller.
 */
import type { Bilingual } from './text_table.ts';

/** The account's link with Simkl, which keeps a history of what people watch. */
export const simklTexts = {
  connect: ['Connect Simkl', 'Connecter Simkl'],
  connectDetail: ['Track your watch history automatically', 'Suis tes lectures automatiquement'],
  accountNeeded: [
    'Log in to Orvy first: the link belongs to your account',
    'Connecte-toi d’abord à Orvy : le lien appartient à ton compte',
  ],
  connecting: ['Connecting…', 'Connexion en cours…'],
  reconnectionNeeded: ['Reconnection needed', 'Reconnexion nécessaire'],
  reconnectionNeededDetail: [
    'Simkl no longer accepts the saved access. Nothing is syncing.',
    'Simkl n’accepte plus l’accès enregistré. Plus rien ne se synchronise.',
  ],
  connectedLegacy: ['Connected (legacy sign-in)', 'Connecté (ancienne connexion)'],
  connected: ['Connected', 'Connecté'],
  reconnect: ['Reconnect Simkl', 'Reconnecter Simkl'],
  reconnectLegacyDetail: [
    'Simkl is retiring the sign-in this connection uses. Reconnecting takes a moment and your watch history stays where it is.',
    'Simkl retire le mode de connexion utilisé ici. Se reconnecter prend un instant, et ton historique reste où il est.',
  ],
  disconnect: ['Disconnect', 'Déconnecter'],
  connectionError: ['Connection error', 'Erreur de connexion'],
  codeNotAccepted: [
    'Simkl did not accept this code: it was refused or it has expired. Retry to get a new one.',
    "Simkl n'a pas accepté ce code : il a été refusé ou il a expiré. Réessaie pour en obtenir un nouveau.",
  ],

  settings: ['Settings', 'Paramètres'],
  scrobbling: ['Scrobbling', 'Suivi automatique'],
  scrobblingDetail: [
    'Automatically send playback to Simkl',
    'Envoie automatiquement ce que tu regardes vers Simkl.',
  ],
  historyImport: ['Import watch history', 'Importer l’historique'],
  historyImportDetail: [
    'Bring what you watched elsewhere into Orvy',
    'Récupère dans Orvy ce que tu as vu ailleurs',
  ],
  playbackImport: ['Resume across apps', 'Reprendre entre applis'],
  playbackImportDetail: [
    'Pick up where you paused on another player',
    'Reprends où tu as mis en pause sur un autre lecteur',
  ],
  historyExport: ['Send watch history to Simkl', 'Envoyer l’historique vers Simkl'],
  historyExportDetail: ['Writes into your Simkl library', 'Écrit dans ta bibliothèque Simkl'],
  watchlist: ['Sync watchlist', 'Synchroniser les envies'],
  watchlistDetail: [
    'Your favourites and your Simkl plan-to-watch, together',
    'Tes favoris et ta liste « à voir » Simkl, ensemble',
  ],

  synchronization: ['Synchronization', 'Synchronisation'],
  import: ['Import from Simkl', 'Importer depuis Simkl'],
  importDetail: ['Import watched content from Simkl', 'Importe les contenus vus sur Simkl'],
  export: ['Export to Simkl', 'Exporter vers Simkl'],
  exportDetail: [
    'Send watched content from Orvy to Simkl',
    'Envoie les contenus vus dans Orvy vers Simkl',
  ],
  // The time is ready-made text and lands in both halves as it is, so its format has to suit the
  // language shown.
  lastSync: (time: string): Bilingual => [`Last sync: ${time}`, `Dernière sync : ${time}`],
  imported(count: number): Bilingual {
    // Zero gets a sentence of its own, as a normal outcome rather than a failure; importFailed is
    // the wording for errors.
    if (count === 0) return ['Nothing new to import', 'Rien de nouveau à importer'];
    if (count === 1) return ['1 item imported', '1 élément importé'];
    return [`${count} items imported`, `${count} éléments importés`];
  },
  // Same three cases as imported: 0 gives 'Nothing to send', 1 the singular, and 12 gives '12
  // items sent to Simkl'. The French participle changes as well, 'envoyé' or 'envoyés', so whole
  // phrases are kept per case.
  exported(count: number): Bilingual {
    if (count === 0) return ['Nothing to send', 'Rien à envoyer'];
    if (count === 1) return ['1 item sent to Simkl', '1 élément envoyé vers Simkl'];
    return [`${count} items sent to Simkl`, `${count} éléments envoyés vers Simkl`];
  },

  pinTitle: ['Connection via PIN code', 'Connexion via code PIN'],
  goTo: ['1. Go to:', '1. Rends-toi sur :'],
  enterCode: ['2. Enter the code:', '2. Entre le code :'],
  // Reads no clock: a countdown needs a fresh call for each new text, '4:59' giving 'Waiting…
  // (4:59)'.
  waiting: (time: string): Bilingual => [`Waiting… (${time})`, `En attente… (${time})`],
  codeCopied: ['Code copied', 'Code copié'],

  isConnected: ['Simkl connected', 'Simkl connecté'],
  // The question changes with the count too, 'it' or 'them' and "l'exporter" or 'les exporter',
  // hence two full texts. Zero has no case here and takes the plural one, so the question makes
  // sense only for a count of at least one. The two line feeds put a blank line between the
  // finding and the question.
  offerExport: (count: number): Bilingual =>
    count === 1
      ? [
          '1 item watched in Orvy.\n\nDo you want to export it to Simkl?',
          "1 contenu visionné dans Orvy.\n\nVeux-tu l'exporter vers Simkl ?",
        ]
      : [
          `${count} items watched in Orvy.\n\nDo you want to export them to Simkl?`,
          `${count} contenus visionnés dans Orvy.\n\nVeux-tu les exporter vers Simkl ?`,
        ],
  // Splits by count as offerExport does, but 'entrée' is feminine, so French needs 'trouvée' or
  // 'trouvées' and the two functions can't share a sentence by swapping the verb.
  offerImport: (count: number): Bilingual =>
    count === 1
      ? [
          '1 entry found on your Simkl account.\n\nDo you want to import it into Orvy?',
          "1 entrée trouvée sur ton compte Simkl.\n\nVeux-tu l'importer dans Orvy ?",
        ]
      : [
          `${count} entries found on your Simkl account.\n\nDo you want to import them into Orvy?`,
          `${count} entrées trouvées sur ton compte Simkl.\n\nVeux-tu les importer dans Orvy ?`,
        ],
  historyIsSent: [
    'Your Orvy watch history will be automatically sent to Simkl.',
    'Tes lectures dans Orvy seront envoyées automatiquement à Simkl.',
  ],
  skip: ['Skip', 'Passer'],
  exportNow: ['Export', 'Exporter'],
  importNow: ['Import', 'Importer'],
  done: ['Done', 'Terminer'],
  // The reason is inserted unchanged in both halves, so it has to be in the language shown;
  // 'timeout' gives 'Export failed: timeout'.
  exportFailed: (reason: string): Bilingual => [
    `Export failed: ${reason}`,
    `Export échoué : ${reason}`,
  ],
  importFailed: (reason: string): Bilingual => [
    `Import failed: ${reason}`,
    `Import échoué : ${reason}`,
  ],
} as const;
