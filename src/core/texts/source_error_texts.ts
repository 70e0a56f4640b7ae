/*
 * Maps error codes to sentences for people, often with a hint at what to do next. The values are
 * English and French pairs. DISK_FULL takes its text from error_texts, so that wording is changed
 * there and not here. The upper-case keys are data: a failure's code is the key to look up, so
 * renaming one breaks its lookup, and a code without an entry gives undefined at run time. Wording
 * that has no code here sits in the second table.
 */
import { DISK_FULL_TEXT } from './error_texts.ts';
import type { Bilingual } from './text_table.ts';

/** Why a source can't be used, by its error code. */
export const sourceErrorTexts = {
  DISK_FULL: DISK_FULL_TEXT,
  AUTH_FAILED: [
    'The server rejected these credentials. Check your username and password.',
    "Identifiants refusés par le serveur. Vérifie ton nom d'utilisateur et ton mot de passe.",
  ],
  ACCOUNT_EXPIRED: [
    'This account has expired with your provider.',
    'Ce compte a expiré chez ton fournisseur.',
  ],
  ACCOUNT_BLOCKED: [
    'Your provider has blocked this account.',
    'Ton fournisseur a bloqué ce compte.',
  ],
  ACCOUNT_EMPTY: [
    'This account works, but has no channels, films or series yet. Ask your provider what it includes.',
    "Ce compte fonctionne, mais n'a encore ni chaînes, ni films, ni séries. Demande à ton fournisseur ce qu'il comprend.",
  ],
  CONNECTION_LIMIT: [
    'Your provider is refusing another connection. Stop playback on your other devices, then try again in a minute.',
    'Ton fournisseur refuse une connexion de plus. Arrête la lecture sur tes autres appareils, puis réessaie dans une minute.',
  ],
  NOT_FOUND: [
    'Nothing was found at this address. Check the server URL.',
    "Rien n'a été trouvé à cette adresse. Vérifie l'URL du serveur.",
  ],
  SERVER_ERROR: [
    "Your provider's server is having trouble. Try again later.",
    'Le serveur de ton fournisseur a un problème. Réessaie plus tard.',
  ],
  LINK_REJECTED: [
    'This link was refused. It may have expired.',
    'Ce lien a été refusé. Il a peut-être expiré.',
  ],
  HOST_NOT_FOUND: [
    "This address can't be found. Check that it's spelled correctly.",
    "Cette adresse est introuvable. Vérifie qu'elle est bien écrite.",
  ],
  CERTIFICATE_ERROR: [
    'The secure connection to this server failed. Check the address, then try again.',
    "La connexion sécurisée à ce serveur a échoué. Vérifie l'adresse, puis réessaie.",
  ],
  INVALID_SOURCE: [
    'This source is missing required information.',
    'Il manque des informations nécessaires pour cette source.',
  ],
  TIMEOUT: [
    'This source took too long to respond. Try again in a moment.',
    'Cette source a mis trop de temps à répondre. Réessaie dans un moment.',
  ],
  NETWORK_ERROR: [
    "We couldn't reach this source. Check the URL and your connection.",
    "Impossible de joindre cette source. Vérifie l'URL et ta connexion.",
  ],
  INVALID_RESPONSE: [
    "This address doesn't answer in a supported format. Check the URL.",
    "Cette adresse ne répond pas dans un format pris en charge. Vérifie l'URL.",
  ],
  PAYLOAD_TOO_LARGE: [
    "This source's response is too large to process.",
    'La réponse de cette source est trop volumineuse à traiter.',
  ],
  EMPTY_PLAYLIST: [
    "This playlist doesn't contain anything we can play.",
    'Cette playlist ne contient aucun contenu exploitable.',
  ],
  NO_CHANNELS: [
    'This source lists no channels any more. Those from before are kept.',
    "Cette source n'a plus aucune chaîne. Les anciennes sont conservées.",
  ],
  NO_TITLES: [
    'This source no longer lists some of its films or series. Those from before are kept.',
    'Cette source ne liste plus une partie de ses films ou séries. Les anciens sont conservés.',
  ],
  NO_USABLE_RESOURCE: [
    'This addon offers neither streams nor a catalogue.',
    'Cet addon ne propose ni flux ni catalogue.',
  ],
} as const;

/**
 * Being a separate table keeps the keys of sourceErrorTexts to error codes and nothing else; its
 * key type would otherwise take in names such as readingFailed. The entries requestRefused and
 * readingFailed are also broader than the coded ones: they say that something failed without
 * naming a cause.
 */
export const otherSourceErrorTexts = {
  requestRefused: [
    'The server refused the request. Check the address, then try again.',
    "Le serveur a refusé la demande. Vérifie l'adresse, puis réessaie.",
  ],
  readingFailed: [
    'Reading this source failed. Try again later.',
    'La lecture de cette source a échoué. Réessaie plus tard.',
  ],
  // Names the source but gives no reason. For 'Home' the halves are 'Source "Home" unavailable'
  // and 'Source « Home » indisponible'. The quotation marks follow each language and are part of
  // the templates, so the name comes without them. The French adjective goes with 'Source', so it
  // stays the same whatever the name.
  sourceUnavailable: (name: string): Bilingual => [
    `Source "${name}" unavailable`,
    `Source « ${name} » indisponible`,
  ],
} as const;
