import { foldedWords, wordSet } from './word_tables.ts';

/** Words that number a season, before or behind the number: "Season 2", "2. Sezon". */
export const SEASON_WORDS = foldedWords(`
  season series saison stagione staffel temporada temp seizoen seisoen säsong sæson sesong kausi
  tuotantokausi þáttaröð sería série séria řada sezon sezón sezona sezonul sezoni sezonas hooaeg évad
  mövsüm mavsum fasl mùa phần musim part partie parte stg сезон сезона маусым σεζόν σαιζόν κύκλος სეზონი եթերաշրջան
  الموسم موسم الجزء جزء فصل سیزن עונה सीज़न सीजन சீசன் సీజన్ সিজন സീസൺ
`);

/** What is only written before it, since "1st" and "Se7en" are no seasons: "St. 1 Ep. 2". */
export const SHORT_SEASON_WORDS = wordSet('se sn ss st stf stag sais');

/** The same of an episode. */
export const EPISODE_WORDS = foldedWords(`
  episode episodes epis epi ep eps chapter chapitre kapitel épisode episodio episódio capítulo cap capítol folge flg puntata aflevering
  afl avsnitt afsnit jakso osa þáttur odcinek odc díl diel časť epizoda epizód epizod rész episodul
  episod episodi episoodi serija sērija bölüm seriya hissə qism tập qist kist bhag
  серия серии серія серії серыя эпизод епизод епизода епізод выпуск бөлім επεισόδιο επ სერია ეპიზოდი
  սերիա الحلقة حلقة الحلقه حلقه قسمت פרק قسط एपिसोड எபிசோட் ఎపిసోడ్ পর্ব എപ്പിസോഡ്
`);

/** Those that number films, too: "John Wick: Chapter 4", "Star Wars: Episode 4". */
export const WORDS_FOR_FILMS = foldedWords(`
  episode épisode episodio episódio episodi episod epizoda epizód epizod эпизод епизод епизода епізод επεισόδιο
  chapter chapitre kapitel capítulo cap bölüm бөлім díl diel rész osa hissə qism tập bhag
`);

/** The same in writings without spaces: "第1季第2集". */
export const UNSPACED_SEASON_WORDS = foldedWords('季 期 シーズン 시즌 기 ซีซั่น ซีซัน ปี');
export const UNSPACED_EPISODE_WORDS = foldedWords('集 话 話 回 エピソード 화 회 에피소드 ตอนที่ ตอน');

/** Letters right before their numbers: "S1E2", "T1 C2", "م1 ح2". */
export const SEASON_LETTERS = wordSet('s t σ κ с م ج ע');

/** What counts episodes behind a season only: "S1x02", "S1 B2", "S1xE02", "Säsong 1 Del 2". */
export const EPISODE_LETTERS = wordSet('x c f b o ε э е с ح פ');
export const EPISODE_WORDS_BEHIND_SEASON = wordSet('del xe');

/** Numbers that are words behind "season", and in Chinese signs. */
export const SPOKEN_NUMBERS = [
  'الأول الاول الأولى الاولى اول 一',
  'الثاني الثانية دوم 二',
  'الثالث الثالثة سوم 三',
  'الرابع الرابعة چهارم 四',
  'الخامس الخامسة پنجم 五',
  'السادس السادسة ششم 六',
  'السابع السابعة هفتم 七',
  'الثامن الثامنة هشتم 八',
  'التاسع التاسعة نهم 九',
].map(wordSet);
