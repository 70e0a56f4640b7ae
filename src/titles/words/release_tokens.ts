import { foldedWords, wordSet } from './word_tables.ts';

/** Words of release names that are no part of a title. */
export const RELEASE_TOKENS = wordSet(`
  480p 576p 720p 1080p 1440p 2160p 4k 8k sd fhd uhd hq 10bit hdr hdr10 hdr10plus dolbyvision
  60fps imax x264 x265 x266 h264 h265 h266 hevc av1 vp9 atmos bluray brrip bdrip webrip webdl
  hdrip dvdrip dvdscr hdtv hdcam hdts camrip remux remastered extended unrated uncut sample
  trailer teaser recap vf vff vfq vfi vo vost vosta vosten vostfr truefrench multi lektor
  napisy dubbing dubbed subbed
`);

/** What a clip that announces a film is called. */
export const TRAILERS = foldedWords(`
  trailer trailers tráiler teaser teasers annonce bandeannonce zwiastun zwiastuny fragman fragmanı upoutávka ukázka
  előzetes трейлер тизер featurette featurettes kinotrailer vorschau preview previews
`);

/** Words that tell of something about a film, in its place or beside it: "Making of", "Sceny usunięte". */
export const EXTRAS = new Set([
  ...TRAILERS,
  ...foldedWords(`
    avance avances promo promos peek
    making makingof rodaje hizo tournage dreharbeiten backstage scenes coulisses kulissen kulisy kulisami quinte cámaras
    câmeras bastidores arkası
    interview interviews entrevista entrevistas intervista interviste entretien entretiens wywiad wywiady röportaj söyleşi
    интервью scene escenas escena scena sceny cenas cena szenen sahneler bloopers blooper outtakes gag bêtisier papere
    soundtrack soundtracks ost score bande sonora ścieżka dźwiękowa саундтрек song songs lyrics karaoke clip clips videoclip
    filmmusik müzikleri sample recap resumen résumé bonus extras commentary commentaire comentarios review reviews
  `),
]);

/** Further words that may fill a bracket group without being part of the title. */
export const BRACKET_WORDS = wordSet(`
  french english spanish german italian polish dutch portuguese arabic turkish hindi sub subs
  subbed dub dubbed dubbing engsub ensub esub dual audio version
`);

/** Words that tell of the file where they stand behind a title. */
export const FILE_WORDS = wordSet(`
  hd fullhd hdlight 4klight subfrench repack aac ac3 eac3 dts dtshd truehd dd ddp dd51 ddp51 dolby dovi hdtc telesync predvd
  dvd tvrip hdtvrip satrip vhsrip xvid divx 8bit screener sbs hsbs 2k 1080 1080i mkv mp4
`);

/** The same, but only in capitals: small ones may belong to the title. */
export const CAPITAL_FILE_WORDS = wordSet(`
  web dl proper dual audio sub subs nf amzn dsnp fr fra french en eng english es esp spa spanish de
  ger german it ita italian pt por br nl dutch pl polish tr turkish ar arabic ru russian cz sk hu ro gr hr bg ua se
  dk dv hc
`);
