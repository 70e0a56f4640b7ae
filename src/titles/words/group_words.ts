import { foldedWords } from './word_tables.ts';

/** Beginnings of words by which groups say that they hold films: "PELÍCULAS", "Filme", "Кинозал". */
export const FILM_GROUP_WORDS = foldedWords(`
  movie film vod cine pelicula kino sinema phim elokuv ταινι кино фильм фільм филм филмови
  فيلم افلام أفلام فیلم סרט फिल्म หนัง 映画 電影 电影 영화
`);

/** The same for series. */
export const SERIES_GROUP_WORDS = foldedWords(`
  serie series serial serij seriya sēriju dizi sorozat sarja sarjat show novela teleno σειρ сериал
  серіал серије серии مسلسل مسلسلات سریال סדרות סדרה सीरियल धारावाहिक ซีรี 剧 劇 ドラマ 드라마
`);
