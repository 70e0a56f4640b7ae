/**
 * What a provider's script, two editors and a hand have left: a byte order mark, three kinds of line
 * ends, letters in Latin-1, missing commas and quotes, and addresses without a title.
 */
export function messyPlaylist(mediaOrigin: string): Uint8Array {
  const live = `${mediaOrigin}/live`;
  return Buffer.concat([
    Buffer.from(
      [
        '\uFEFF#EXTM3U url-tvg="guide.example/x.xml, http://guide.example/all.xml.gz"',
        '#EXTINF:-1 tvg-id="harbour" tvg-chno="12" group-title="News, World" catchup="SHIFT",## Harbour | HD ##',
        `  ${live}/harbour.ts  `,
        '',
        '#EXTINF:-1 tvg-id="lost",A channel whose address is gone',
        '#EXTINF:-1 tvg-id="meadow" tvg-chno="12abc" group-title="Nature" Meadow One',
        '#EXTVLCOPT:http-user-agent=Evening',
        `${live}/meadow.ts`,
        '20:45 Tonight on Meadow One',
        '',
      ].join('\r\n'),
    ),
    Buffer.from(
      `#EXTINF:-1 group-title="Cin\u00e9ma" tvg-logo="logos/evening 1.png",Soir\u00e9e\r${live}/evening.ts\r`,
      'latin1',
    ),
    Buffer.from(
      [
        '#EXTINF:5400 group-title="FR | FILMS",The Lamp at Grey Point (2021)',
        `${mediaOrigin}/movie/film.mkv`,
        '#EXTINF:2400 group-title="Séries",Salt Road S01E01',
        `${mediaOrigin}/series/salt_road_1.mkv`,
        `${live}/harbour.ts?name=Canal%20Rivage`,
      ].join('\n'),
    ),
  ]);
}
