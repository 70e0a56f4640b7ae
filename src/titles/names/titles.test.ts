import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { cleanCatalogTitle } from './clean_catalog_title.ts';
import { comparableName } from './comparable_name.ts';
import { buildSearchText, normalizeTitle, titleReadings } from './normalize_title.ts';
import { parseReleaseYear } from './release_year.ts';
import { episodeNameIn, parseSeasonEpisode, seriesTitleOfEpisode } from './season_episode.ts';

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 5, 1) });
});
afterEach(() => {
  vi.useRealTimers();
});

test.each([
  ["[FR] Le Fabuleux Destin d'Amélie Poulain (2001) [1080p]", 'le fabuleux destin damelie poulain'],
  ['Astérix & Obélix : Mission Cléopâtre (2002) 1080p', 'asterix obelix mission cleopatre'],
  ['FR - The Matrix 1999 MULTI 1080p', 'the matrix'],
  ['[VIP] FR - The Matrix', 'the matrix'],
  ['12. The Movie (VOSTFR)', 'the movie'],
  ['Blade Runner 2049', 'blade runner'],
  ['Blade Runner 2049 (2017)', 'blade runner'],
  ['1917', '1917'],
  ['1917 (2019) HD', '1917'],
  ['2012 (2009) | EN', '2012'],
  ['1917 en français', '1917'],
  ['1917.2019.1080p.mkv', '1917'],
  ['1917.2019.FRENCH.WEB.DDP5.1.H.264-GROUP.mkv', '1917'],
  ['HOT - Film', 'film'],
  ['Hot - Film', 'hot film'],
  ['ALIEN - ROMULUS (2024) 1080p.mkv', 'alien romulus'],
  ['HEAT - 1995 WEBRip', 'heat'],
  ['FR - HEAT', 'heat'],
  ['VF-HD - HEAT', 'heat'],
  ['EXYU - HEAT', 'heat'],
  ['MULTI - HEAT', 'heat'],
  ['4K - HEAT', 'heat'],
  ['ROMANCE | 4K', 'romance'],
  ['ROMANCE | FR', 'romance fr'],
  ['WESTERN - VF', 'western'],
  ['NF - IT', 'it'],
  ['DE - ES (2017)', 'es'],
  ['VOD - HEAT', 'heat'],
  ['TRT - حرارة', 'حرارة'],
  ['┃FR┃ Heat', 'heat'],
  ['FR ★ 4K ★ Heat', 'heat'],
  ['FR – Heat', 'heat'],
  ['FR|Heat', 'heat'],
  ['FR:HEAT', 'heat'],
  ['<FR> HEAT', 'heat'],
  ['FR 4K - HEAT', 'heat'],
  ['ENG SUB | HEAT', 'heat'],
  ['NETFLIX | HEAT', 'heat'],
  ['APPLE TV+ | HEAT', 'heat'],
  ['CZ/SK - HEAT', 'heat'],
  ['|FR 4K| HEAT', 'heat'],
  ['ESPAÑOL: HEAT', 'heat'],
  ['HD Heat', 'heat'],
  ['IT US - HEAT', 'it us heat'],
  ['It – Chapter Two', 'it chapter two'],
  ['It - Chapter Two', 'it chapter two'],
  ['X–Men', 'x men'],
  ['Film (Extended Cut)', 'film cut'],
  ['DUAL 2022', 'dual'],
  ['1917 Latino', '1917'],
  ['FR 4K - 1917 (2019) German', '1917'],
  ['ER - 1994 Legendado', 'er legendado'],
  ['IT 2017 HD', 'it hd'],
  ['الفيل الأزرق ٢', 'الفيل الأزرق 2'],
  ['İSTANBUL Ağır Roman', 'istanbul agir roman'],
  ['Ame\u0301lie', 'amelie'],
  ['Война и мир', 'война и мир'],
  [' -|- ', ''],
])('%j is compared as %j', (title, normalized) => {
  expect(normalizeTitle(title)).toBe(normalized);
});

test('a title that begins with a name in capitals is found as sources with tags write it, and whole', () => {
  expect(titleReadings('CSI: Miami')).toEqual(['miami', 'csi miami']);
  expect(titleReadings('FR - Heat')).toEqual(['heat']);
});

test.each([
  ['The Man from U.N.C.L.E.', 'The Man From UNCLE'],
  ['Law & Order', 'Law and Order'],
  ['Тёмный рыцарь', 'ТЕМНЫЙ РЫЦАРЬ'],
  ['المؤسس: الأخوة', 'المؤسس الاخوه'],
  ['The Godfather', 'Godfather, The'],
  ['The Hobbit: An Unexpected Journey', 'Hobbit, The - An Unexpected Journey'],
  ['The Good, the Bad and the Ugly', 'GOOD, THE BAD AND THE UGLY, THE'],
  ["E.T., l'extra-terrestre", "E.T. l'extra-terrestre"],
  ['Dune: Part Two', 'DUNE PART 2'],
  ['Kill Bill: Vol. 1', 'Kill Bill Volume 1'],
  ['Rocky IV', 'Rocky 4'],
  ['Alien³', 'Alien 3'],
  ['Spider-Man', 'Spiderman'],
  ['Hunger Games : La Révolte, 2e partie', 'Hunger Games - La révolte Partie 2'],
  ['Dune : Deuxième partie', 'Dune Partie 2'],
  ['Der Pate - Teil 3', 'Der Pate 3. Teil'],
  ["L'Armée des douze singes", "L'armée des 12 singes"],
  ['Twelve Monkeys', '12 Monkeys'],
  ['The Fifth Element', 'The 5th Element'],
])('%j and %j are one name', (name, other) => {
  expect(comparableName(other)).toBe(comparableName(name));
});

test.each([
  ['9', 'Nine'],
  ['Heat', 'The Heat'],
  ['Dune', 'Dune: Part One'],
  ['Dune: Part One', 'Dune : Deuxième partie'],
  ['X-Men', 'Ten Men'],
])('%j and %j are two', (name, other) => {
  expect(comparableName(other)).not.toBe(comparableName(name));
});

test.each([
  ['RU - Тёмный рыцарь', 'тёмный рыцарь темный рыцарь'],
  ['|EN| Spider-Man: No Way Home (2021)', 'spider man no way home spiderman'],
  ["Le Fabuleux Destin d'Amélie Poulain", 'le fabuleux destin damelie poulain amelie'],
  ['L’Auberge espagnole', 'lauberge espagnole auberge'],
  ['Odore dell´acqua nell`ovest', 'odore dellacqua nellovest acqua ovest'],
  ["L'Arc-en-ciel", 'larc en ciel arcenciel'],
  ["Schindler's List", 'schindlers list'],
  ['S.W.A.T. (2017)', 's w a t swat'],
  ['9-1-1: Lone Star', '9 1 1 lone star 911'],
  ['S W A T 2017', 's w a t swat'],
  ['Salt Road AAC 5.1', 'salt road aac 5 1'],
])('%j is found by the words %j', (title, words) => {
  expect(buildSearchText(title)).toBe(words);
});

test.each([
  ['Movie.Name.2019.1080p.WEB-DL.x264', 'Movie Name'],
  ['Movie.Name.2019.1080p.x264-GROUP.mkv', 'Movie Name'],
  ['Film 2019', 'Film 2019'],
  ['Film 2019 1080p', 'Film'],
  ['FR - Film 2019', 'Film'],
  ['FR - Film 2049', 'Film 2049'],
  ['1080p', '1080p'],
  ['EN| Zero Hour Bakery - 2022 1080p', 'Zero Hour Bakery'],
  ['Où est le chat ? 1080p', 'Où est le chat ?'],
  ['- Salt Road', 'Salt Road'],
  ['┃FR┃ Salt Road', 'Salt Road'],
  ['SALT - ROAD (2024)', 'SALT - ROAD'],
])('%j is shown as %j', (title, shown) => {
  expect(cleanCatalogTitle(title)).toBe(shown);
});

test.each([
  ['Film (2099)', 2099],
  ['Film 2099', undefined],
  ['The Movie 2019 Remastered', 2019],
  ['Movie.Name.2019.1080p', 2019],
  ['Film (1999) 2020', 1999],
  ['1917', undefined],
  ['FR - 2012 FHD', undefined],
  ['2012 2009 MULTI', 2009],
])('%j came out in %j', (title, year) => {
  expect(parseReleaseYear(title)).toBe(year);
});

test.each([
  ['NF - Stranger Things S01E02', 1, 2],
  ['La Casa de Papel - 1x02', 1, 2],
  ['Saison 2 Episode 5', 2, 5],
  ['Season 3 Ep. 12', 3, 12],
  ['Show 2-05', 2, 5],
  ['Show E07', 1, 7],
  ['Show S02 EP03', 2, 3],
  ['Show S02 - Episode 3', 2, 3],
  ['Show 1x02 (2019)', 1, 2],
  ['Show 1x12 (2019)', 1, 12],
  ['Lupin Saison 2 E03', 2, 3],
  ['La Casa de Papel T2 E1', 2, 1],
  ['Élite Temporada 2 Capítulo 3', 2, 3],
  ['Gomorra Stagione 3 ep 12', 3, 12],
  ['Gomorra 3^ Stagione Episodio 12', 3, 12],
  ['Gomorra St. 3 Ep. 12', 3, 12],
  ['Beck SE-02 EP-03', 2, 3],
  ['SE - 24 E02', 1, 2],
  ['4K-SE: 24 Ep. 2', 1, 2],
  ['Gomorra S 03 E 12', 3, 12],
  ['Dark Staffel 2 Folge 3', 2, 3],
  ['One Piece S22 E1089', 22, 1089],
  ['Élite T1 Cap. 2', 1, 2],
  ['Juego de tronos T1x02', 1, 2],
  ['Kurtlar Vadisi 1. Sezon 2. Bölüm 720p', 1, 2],
  ['24 Saison 1 Épisode 2', 1, 2],
  ['Invisible 1ª Temporada Ep 2', 1, 2],
  ['Ranczo sezon 1 odc. 2', 1, 2],
  ['Метод 1 сезон 2 серия', 1, 2],
  ['باب الحارة الموسم الأول الحلقة ٢', 1, 2],
  ['陈情令 第一季 第2集', 1, 2],
  ['오징어 게임 시즌 1 2화', 1, 2],
  ['Salt Road - Chapter 9 - S02E01', 2, 1],
  ['Salt Road x265 S01E02', 1, 2],
  ['Salt Road S.01 E.02', 1, 2],
  ['Salt Road E03 S02', 2, 3],
  ['Salt Road 1×02', 1, 2],
  ['Salt Road S01xE02', 1, 2],
])('%j is season %i, episode %i', (title, season, episode) => {
  expect(parseSeasonEpisode(title)).toEqual({ season, episode });
});

test.each([
  ['The Movie 2019 1080p', undefined],
  ['WWE RAW 2024-01-15', undefined],
  ['WWE RAW 15-01-2024', undefined],
  ['3-10 to Yuma (2007)', { season: 3, episode: 10 }],
  ['4x4 (2019)', { season: 4, episode: 4 }],
  ['Star Wars: Episode 3', { season: 1, episode: 3 }],
  ['Naruto Shippuden Episode 366', { season: 1, episode: 366 }],
  ['Kurtlar Vadisi 2. Bölüm', { season: 1, episode: 2 }],
  ['Shingeki no Kyojin - 02', { season: 1, episode: 2 }],
  ['Naruto - 02 VOSTFR', { season: 1, episode: 2 }],
  ['FR - 24 - 02', { season: 1, episode: 2 }],
  ['Naruto S2 - 05 [1080p]', { season: 2, episode: 5 }],
  ['The.Man.from.U.N.C.L.E.2015.1080p', undefined],
  ['Formula E 2024', undefined],
  ['Twilight Chapitre 4 Partie 1 (2011)', { season: 1, episode: 4 }],
])('%j has no number, in a series %j', (title, number) => {
  expect(parseSeasonEpisode(title)).toBeUndefined();
  expect(parseSeasonEpisode(title, true)).toEqual(number);
});

test.each([
  ['Stranger Things S01E02', 'Stranger Things'],
  ['EN - Pocket Dinosaurs S01 E01 1080p', 'EN - Pocket Dinosaurs'],
  ['Salt Road - S01E02 - The Second Tide 720p', 'Salt Road'],
  ['Salt Road (2024) [1x02]', 'Salt Road (2024)'],
  ['Salt.Road.S01E02.1080p.x264-GROUP', 'Salt Road'],
  ['La route du sel | Saison 1 Episode 2', 'La route du sel'],
  ['La ruta de la sal T2 E1', 'La ruta de la sal'],
  ['I\u0307stanbul E02', 'istanbul'],
  ['ER - S01E02 - Night', 'ER'],
  ['US S01 E02', 'US'],
  ["Grandma's 12 E02", "Grandma's 12"],
  ['Sector B13 S01 E02', 'Sector B13'],
  ['Salt Road 1. Sezon 2. Bölüm', 'Salt Road'],
  ['Gomorra - La Serie 1x02', 'Gomorra - La Serie'],
  ['1670 Sezon 1 Odcinek 2', '1670'],
  ['進撃の巨人 シーズン1第2話', '進撃の巨人'],
  ['Salt Road - Chapter 9 - S02E01', 'Salt Road'],
  ['Salt Road Part 2 S01E02', 'Salt Road Part 2'],
  ['S01E02', 'S01E02'],
  ['S01E02 - Salt Road', '- Salt Road'],
  ['EN - S01E02 - Salt Road', 'EN - - Salt Road'],
  ['┃EN┃ S01E02 - Salt Road', '┃EN┃ - Salt Road'],
])('%j belongs to the series %j', (title, series) => {
  expect(seriesTitleOfEpisode(title, normalizeTitle(title))).toBe(series);
});

test.each([
  ['Salt Road - S01E02 - The Second Tide 720p', 'The Second Tide'],
  ['Salt.Road.S01E02.The.Second.Tide.1080p', 'The Second Tide'],
  ['Salt Road S01 E02 FR 1080p', ''],
  ['Salt.Road.S01E02.mkv', ''],
  ['Salt Road S01E02 The Second Tide.mkv', 'The Second Tide'],
  ['S01E02 - Salt Road', ''],
  ['The Second Tide', 'The Second Tide'],
])('the episode %j is called %j', (title, name) => {
  expect(episodeNameIn(title, 'Salt Road')).toBe(name);
});
