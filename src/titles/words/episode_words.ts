import { foldedWords } from './word_tables.ts';

/** Words that number a season, before or behind the number: "Season 2", "2. Sezon". */
export const SEASON_WORDS = foldedWords(`
  season series saison stagione staffel temporada temp seizoen seisoen säsong sæson sesong kausi
  tuotantokausi þáttaröð sería série séria řada sezon sezón sezona sezonul sezoni sezonas hooaeg évad
  mövsüm fasl mùa phần musim сезон сезона маусым σεζόν σαιζόν κύκλος სეზონი եթերաշրջան
  الموسم موسم الجزء جزء فصل سیزن עונה सीज़न सीजन சீசன் సీజన్ সিজন സീസൺ
`);

/** The same of an episode. */
export const EPISODE_WORDS = foldedWords(`
  episode episodes epis ep eps épisode episodio episódio capítulo cap capítol folge puntata aflevering
  afl avsnitt afsnit jakso osa þáttur odcinek odc díl diel časť epizoda epizód epizod rész episodul
  episod episodi episoodi serija sērija bölüm seriya hissə qism tập
  серия серии серія серії серыя эпизод епизод епизода епізод выпуск бөлім επεισόδιο επ სერია ეპიზოდი
  սերիա الحلقة حلقة قسمت פרק قسط एपिसोड எபிசோட் ఎపిసోడ్ পর্ব എപ്പിസോഡ്
`);

/** The same in writings without spaces: "第1季第2集". */
export const UNSPACED_SEASON_WORDS = foldedWords('季 期 シーズン 시즌 ซีซั่น ซีซัน');
export const UNSPACED_EPISODE_WORDS = foldedWords('集 话 話 回 エピソード 화 회 에피소드 ตอนที่ ตอน');
