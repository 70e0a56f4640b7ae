/*
 * Supplies the labels, hints and counts that go with lists of channels, as pairs with English
 * first and French second. The functions build both languages on each call from the same
 * arguments, and the text table hands out one of them. Names are inserted unchanged.
 */
import type { Bilingual } from './text_table.ts';

/** What stands beside live channels and their programmes, on every page that lists them. */
export const channelTexts = {
  channels: ['Channels', 'Chaînes'],
  myChannels: ['My channels', 'Mes chaînes'],
  recent: ['Recent', 'Récents'],
  ungrouped: ['Ungrouped', 'Sans groupe'],
  // The two languages differ at zero: French uses the singular for everything below 2, English
  // only for exactly 1. So 0 gives "0 channels" and "0 chaîne", 1 is singular in both, and 2 is
  // plural in both.
  count: (channels: number): Bilingual => [
    `${channels} ${channels === 1 ? 'channel' : 'channels'}`,
    `${channels} ${channels < 2 ? 'chaîne' : 'chaînes'}`,
  ],
  partOnly: (count: number, total: number): Bilingual => [
    `${count} of ${total} channels. Find the others with Search.`,
    `${count} chaînes sur ${total}. Pour les autres\u00a0: Rechercher.`,
  ],
  /** Before the name of a programme. */
  next: ['Next: ', 'Ensuite : '],
  watch: ['Watch channel', 'Regarder la chaîne'],
  addFavorite: ['Add to my channels', 'Ajouter à mes chaînes'],
  removeFavorite: ['Remove from my channels', 'Retirer de mes chaînes'],
  removed: (name: string): Bilingual => [
    `Removed ${name} from your channels`,
    `${name} retirée de tes chaînes`,
  ],
  undo: ['Undo', 'Annuler'],
  clearSearch: ['Clear search', 'Effacer la recherche'],
  searchHint: ['Search channels…', 'Rechercher des chaînes…'],
  none: ['No channel', 'Aucune chaîne'],
  noneFound: [
    'No channel matches the selected group or search.',
    'Aucune chaîne ne correspond au groupe ou à la recherche.',
  ],
  zapOrWatch: ['Up or Down to zap, OK to watch', 'Haut ou Bas pour zapper, OK pour regarder'],
  okToWatch: ['OK to watch', 'OK pour regarder'],
  guideFor: (channel: string): Bilingual => [`Guide for ${channel}`, `Guide pour ${channel}`],
  searchGuideChannel: ['Search a guide channel', 'Chercher une chaîne du guide'],
  noGuideChannel: [
    'No guide channel matches this search.',
    'Aucune chaîne du guide ne correspond.',
  ],
  matchAutomatically: ['Back to automatic matching', 'Revenir à l’association automatique'],
} as const;
