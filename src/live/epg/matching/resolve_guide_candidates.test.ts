/*
 * Builds small guides in memory and checks which of their channels a live channel is given. Two
 * helpers make the guides, one with names as ids and one with ids that end in a country, and each
 * guide pairs a match index with the set of ids that have programmes. The search helper runs the
 * resolver and turns each result into text such as "g: TF1", in the order the resolver gives. The
 * tables mostly look at the first result alone, where undefined means that nothing may be found.
 * Guides are built anew within each case, so no case depends on another.
 */
import { expect, test } from 'vitest';
import type { EpgChannelRef } from '../epg_channel_ref.ts';
import { EpgChannelMatchIndex } from './epg_channel_match_index.ts';
import { resolveGuideCandidates } from './resolve_guide_candidates.ts';
import type { StoredGuide } from './stored_guide.ts';

/** A guide whose channels are known by their names; those in brackets have no programmes. */
function guideOf(id: string, names: readonly string[], sourceId?: string): StoredGuide {
  // Only brackets around the whole name mark a channel as empty: "(TF1)" becomes the name "TF1",
  // written "(TF1)", while "M6 (17)" doesn't start with one and stays as it is. Both forms are
  // kept, as comparing them later tells which channels have programmes.
  const channels = names.map((name) => ({ name: name.replace(/^\((.*)\)$/, '$1'), written: name }));
  // The name serves as id too, so an expected value can be read straight from the table. An empty
  // channel is still in the index but not among the filled ones, which lets a case check that it
  // isn't replaced by a wrong neighbour.
  return {
    id,
    sourceId,
    index: new EpgChannelMatchIndex(
      channels.map(({ name }) => ({ channelKey: name, displayNames: [name] })),
    ),
    filledChannels: new Set(
      channels.filter(({ name, written }) => name === written).map(({ name }) => name),
    ),
  };
}

/**
 * The given fields are spread last, so they win over the defaults. A case that gives no group, id
 * or source leaves them out altogether, and then nothing but the name can tell anything.
 */
function find(channel: Partial<EpgChannelRef>, ...guides: readonly StoredGuide[]): string[] {
  const found = resolveGuideCandidates({ channelId: 'c', name: '', ...channel }, guides);
  // The order is kept, as it is what most cases are about. The id of the guide goes in front,
  // since several guides may have a channel of the same name.
  return [...found].map(({ guideId, channelKey }) => `${guideId}: ${channelKey}`);
}

// The expected channel often stands behind a similar one, so that taking the first wouldn't pass.
// Numbers are the delicate part: in "RMC Sport 2 FHD 2" the last 2 follows a word of the picture
// and a number came before, so it's dropped, but in "beIN Sports HD 2" it's the first number and
// below 25, so it tells the channel and "beIN Sports" is wrong. "Sky Sports Racing UHD 50" loses
// its 50, as that is at least 25.
test.each([
  ['Россия 1', ['Канал 1', 'Россия 1'], 'Россия 1'],
  ['Первый канал HD', ['Первый канал'], 'Первый канал'],
  ['قناة الجزيرة', ['قناة دبي', 'قناة الجزيرة'], 'قناة الجزيرة'],
  ['العربيه HD', ['قناة الحدث', 'قناة العربية'], 'قناة العربية'],
  ['Звезда', ['Телеканал Звезда'], 'Телеканал Звезда'],
  ['RU: 360 ТВ', ['Телеканал Мир', 'Телеканал 360'], 'Телеканал 360'],
  ['Первый телеканал HD', ['Первый телеканал'], 'Первый телеканал'],
  ['قناة 4', ['4'], undefined],
  ['Матч', ['Матч ТВ'], 'Матч ТВ'],
  ['★★★', ['●', 'One'], undefined],
  ['Canal+ Sport FHD', ['CANAL SPORT'], 'CANAL SPORT'],
  ['FR: Télé Loisirs (Backup)', ['TELE LOISIRS'], 'TELE LOISIRS'],
  ['M6 ᴴᴰ', ['M6'], 'M6'],
  ['BeIN Sports 1 France', ['beIN Sports 2', 'beIN Sports 1'], 'beIN Sports 1'],
  ['France 2', ['France 24'], undefined],
  ['Eurosport', ['Eurosport 1', 'Eurosport 2'], undefined],
  ['Sky Arts +1', ['Sky Arts'], undefined],
  ['Sky Arts HD', ['Sky Arts+1'], undefined],
  ['Channel 4 UK', ['Channel 4 Plus 1', 'Channel 4'], 'Channel 4'],
  ['Channel 4 +1 HD', ['Channel 4', 'Channel 4+1'], 'Channel 4+1'],
  ['ITV +1', ['ITV 1', 'ITV +1'], 'ITV +1'],
  ['ITV 1 HD', ['ITV +1', 'ITV 1'], 'ITV 1'],
  ['MOVISTAR 2', ['Movistar Plus+', 'Movistar Plus+ 2'], 'Movistar Plus+ 2'],
  ['CANAL 1', ['Canal+', 'Canal+ 1'], 'Canal+ 1'],
  ['ES: CANAL 1 HD', ['Canal+ 1', 'Canal 1'], 'Canal 1'],
  ['beIN Sports 2', ['beIN Sports', 'beIN Sports 2 MENA'], 'beIN Sports 2 MENA'],
  ['beIN Sports 2', ['beIN Sports'], undefined],
  ['RMC Sport', ['RMC Sport 2', 'RMC Sport 1'], 'RMC Sport 1'],
  ['15 - BFM Business', ['BFM Business'], 'BFM Business'],
  ['24 Horas Internacional', ['Canal 24 Horas Internacional'], 'Canal 24 Horas Internacional'],
  ['RMC Sport 2 50 FPS', ['RMC Sport 2'], 'RMC Sport 2'],
  ['RMC Sport 2 [50]', ['RMC Sport 2'], 'RMC Sport 2'],
  ['RMC Sport 2 (Backup 3)', ['RMC Sport 2'], 'RMC Sport 2'],
  ['RMC Sport 2 FHD 2', ['RMC Sport 2', 'Sport 2 France'], 'RMC Sport 2'],
  ['UK: SKY SPORTS MAIN EVENT STREAM 2', ['Sky Sports Main Event'], 'Sky Sports Main Event'],
  ['Sky Sports Racing BK 2', ['Sky Sports Racing'], 'Sky Sports Racing'],
  ['Sky Sports Racing Line-2', ['Sky Sports Racing'], 'Sky Sports Racing'],
  ['beIN Sports 1 Opt. 2', ['beIN Sports 2', 'beIN Sports 1'], 'beIN Sports 1'],
  ['RMC Story HD', ['RMC Story (17)'], 'RMC Story (17)'],
  ['RMC Story HD', ['RMC Story #17'], 'RMC Story #17'],
  ['RMC Story HD', ['RMC Story VIP 2'], 'RMC Story VIP 2'],
  ['Eurosport 1 (2)', ['Eurosport 2 (1)', 'Eurosport 1 (1)'], 'Eurosport 1 (1)'],
  ['HBO (Backup 2)', ['HBO 2', 'HBO'], 'HBO'],
  ['M6 HD', ['M6 (17)'], 'M6 (17)'],
  ['PPV Event #3 HD', ['PPV Event 1', 'PPV Event 3'], 'PPV Event 3'],
  ['PPV Event #3 HD', ['PPV Event #1', 'PPV Event #2'], undefined],
  ['PPV Fight Night (2)', ['PPV Fight Night Stream 2'], 'PPV Fight Night Stream 2'],
  ['beIN Sports Max 4 (2)', ['beIN Sports 4'], undefined],
  ['Film4 +1 (2)', ['Film4 (1)'], undefined],
  ['PPV Stream 2', ['PPV Stream 20'], undefined],
  ['PPV Stream 2 UK', ['PPV Stream 20', 'PPV Stream 2'], 'PPV Stream 2'],
  ['Sky Sports Racing 1080P 50', ['Sky Sports Racing'], 'Sky Sports Racing'],
  ['beIN Sports 1080P 2', ['beIN Sports'], undefined],
  ['Sky Sports Racing HEVC 10 bit', ['Sky Sports Racing'], 'Sky Sports Racing'],
  ['Sky Sports Racing UHD 50', ['Sky Sports Racing'], 'Sky Sports Racing'],
  ['beIN Sports HD 2', ['beIN Sports'], undefined],
  ['Sky Arts HD +1', ['Sky Arts'], undefined],
  ['UK: 15 - Sky Sports Racing', ['Sky Sports Racing'], 'Sky Sports Racing'],
  ['UK: 15 - Sky Sports 2', ['Sky Sports'], undefined],
  ['UK: BBC 1', ['BBC Two', 'BBC One'], 'BBC One'],
  ['NL: NPO1 HD', ['NPO 1'], 'NPO 1'],
  ['TNT SPORT 1', ['Sport TV 1', 'TNT Sports 1'], 'TNT Sports 1'],
  ['US: GOLF', ['Golf Channel'], 'Golf Channel'],
  ['FR: LCP', ['LCP / Public Sénat'], 'LCP / Public Sénat'],
  ['FR - TF1 (S)', ['TF1'], 'TF1'],
  ['BE-FR: LA UNE', ['La Une'], 'La Une'],
  ['OSN: OSN YAHALA', ['OSN Yahala'], 'OSN Yahala'],
  ['MOVIES: ACTION', ['Action'], undefined],
  ['US: HBO (W)', ['HBO'], undefined],
  ['US: ABC CHICAGO', ['ABC (WLS) Chicago, IL'], 'ABC (WLS) Chicago, IL'],
  ['DE: RTL HD+', ['RTL+', 'RTL'], 'RTL'],
  ['EX YU HRT 1', ['HRT 1'], 'HRT 1'],
  ['SE: V SPORT ULTRA HD', ['V Sport 1', 'V Sport Ultra'], 'V Sport Ultra'],
  ['DE: SPORT 1', ['Sport1+'], undefined],
  ['CZ: SPORT 2', ['Canal+ Sport 2'], undefined],
  ['US: ESPN+ 2', ['ESPN2'], undefined],
  ['V SPORT', ['V Sport Ultra', 'V Sport 1'], 'V Sport 1'],
  ['TR: SHOW HD', ['Show Türk', 'Show TV'], 'Show TV'],
  ['DE: BR', ['BR Fernsehen'], 'BR Fernsehen'],
  ['HBO', ['HBOPLUS'], undefined],
  ['PPV 1 2', ['PPV 12'], undefined],
  ['TV2', ['TV2000'], undefined],
  ['RTL II', ['RTL'], undefined],
  ['SKY SPORTS', ['Sky Sports News', 'Sky Sports F1'], undefined],
  ['TV 2 SPORT', ['TV 2 Sport X'], undefined],
  ['TF1 (576i) [Not 24/7]', ['TF1'], 'TF1'],
  ['TF1 (Geo-blocked)', ['TF1'], 'TF1'],
  ['FR: TF1 FULL HD', ['TF1'], 'TF1'],
  ['FR: TF1 BK', ['TF1'], 'TF1'],
  ['FR: TF1 1080i ALT', ['TF1'], 'TF1'],
  ['FR: TF1 ULTRA HD', ['TF1'], 'TF1'],
  ['FR: TF1 ⭐️', ['TF1'], 'TF1'],
  ['HBO (WEST) [Not 24/7]', ['HBO'], undefined],
  ['HBO (WEST) FULL HD', ['HBO', 'HBO West'], 'HBO West'],
  ['France 24 [English]', ['France 24'], undefined],
  ['ITV 2 [+1]', ['ITV 2'], undefined],
  ['SKY SPORTS (F1)', ['Sky Sports'], undefined],
  ['SE: V SPORT ULTRA HD', ['V Sport 1'], undefined],
  ['AR: BEIN SPORTS HD2', ['beIN Sports 1', 'beIN Sports 2'], 'beIN Sports 2'],
  ['PL: REPUBLIKA', ['TV Republika'], 'TV Republika'],
  ['RS: PINK TV', ['TV Pink'], 'TV Pink'],
  ['SK: TV DOMA', ['Doma'], 'Doma'],
  ['PL: TV REPUBLIKA LIVE', ['TV Republika'], 'TV Republika'],
  ['TV 2', ['2'], undefined],
  ['MTV LIVE', ['MTV'], undefined],
  ['CANAL+ LIVE', ['Canal+'], undefined],
  ['TF1 (LIVE)', ['TF1'], 'TF1'],
  ['SKY NEWS LIVE', ['Sky News'], 'Sky News'],
  ['CNN', ['CNN US', 'CNN'], 'CNN'],
  ['UK: CNN', ['CNN US', 'CNN'], 'CNN'],
  ['US: CNN', ['CNN US', 'CNN'], 'CNN US'],
  ['##### FRANCE INFO #####', ['France Info'], undefined],
  ['FR: TF1', ['(TF1)', 'TF1 HD'], 'TF1 HD'],
  // Its own channel says nothing: that of another one would be wrong.
  ['beIN Sports 2 HD', ['beIN Sports', '(beIN Sports 2)'], undefined],
])('%s among %j', (name, guideNames, expected) => {
  // With undefined expected the right side stays undefined, which equals the first item of an
  // empty list. So those rows demand that there's no candidate at all, while the others leave open
  // what follows the first.
  expect(find({ name }, guideOf('g', guideNames))[0]).toBe(expected && `g: ${expected}`);
});

// Each kind of hint to a country gets a row: the name, the group, the id. Austria has no channel
// of its own here and gets the German one by language. For "NL" nothing is near, so the country in
// the id "dazn-1.uk" is tried next. "PL" has no such id, and with several countries to choose from
// none is taken.
test.each<[Partial<EpgChannelRef>, string | undefined]>([
  [{ name: 'IT: DAZN 1 HD' }, 'DAZN1.it'],
  [{ name: 'DAZN 1 HD', groupName: '┃ITA┃ SPORT' }, 'DAZN1.it'],
  [{ name: 'AT: DAZN 1 HD' }, 'DAZN1.de'],
  [{ name: 'GB: DAZN 1', epgChannelName: 'DAZN 1' }, 'DAZN1.uk'],
  [{ name: 'POR - DAZN 1' }, 'DAZN1.pt'],
  [{ name: 'DAZN 1', groupName: 'UNITED STATES' }, 'DAZN1.us'],
  [{ name: 'DAZN 1', groupName: 'SPORT' }, 'DAZN1.br'],
  [{ name: 'LAT: DAZN 1' }, 'DAZN1.ar'],
  [{ name: 'NL: DAZN 1', epgChannelId: 'dazn-1.uk' }, 'DAZN1.uk'],
  // Which of several foreign ones it would be, nobody knows.
  [{ name: 'PL: DAZN 1' }, undefined],
])('of the guide channels called "DAZN 1", %j is %s', (channel, expected) => {
  // Brazil comes first on purpose: with the group "SPORT" nothing tells a country, and then the
  // first channel of that name decides. An id in ".ar" counts as Argentina in a guide, though for
  // a live channel "AR" is Arabic.
  const countries = ['br', 'pt', 'de', 'us', 'uk', 'ar'].map((country) => `DAZN1.${country}`);
  // Both Italian channels come last, the one an hour later before the right one. So neither the
  // place in the guide nor the country alone leads to "DAZN1.it"; "+1" has to be told from "1" as
  // well.
  const keys = [...countries, 'DAZNLater.it', 'DAZN1.it'];
  // All but one are called the same, which leaves the ending of the id as the only thing that
  // tells their countries apart.
  const channels = keys.map((channelKey) => ({
    channelKey,
    displayNames: [channelKey.startsWith('DAZNLater') ? 'DAZN +1' : 'DAZN 1'],
  }));
  const index = new EpgChannelMatchIndex(channels);
  const guide = { id: 'g', index, filledChannels: new Set(keys) };
  expect(find(channel, guide)[0]).toBe(expected && `g: ${expected}`);
});

/** A guide whose ids are names and countries, as in "Sport1+.de". */
function guideWithCountries(keys: readonly string[]): StoredGuide {
  // Only the last ending is cut off, so "Sport1+.de" is called "Sport1+" and the country is known
  // from the id alone. An id without an ending, such as "La7", is its own name and tells no
  // country.
  const channels = keys.map((channelKey) => ({
    channelKey,
    displayNames: [channelKey.replace(/\.\w+$/, '')],
  }));
  // Every channel has programmes, and every guide made here has the id "g". A test that must tell
  // such guides apart has to set another id.
  return { id: 'g', index: new EpgChannelMatchIndex(channels), filledChannels: new Set(keys) };
}

// Abroad the rules are stricter than at home. "PL: DAVE" gets nothing, as one word with a country
// beside it isn't enough, but "NL: BBC ONE" may have the British one, the only country in the
// guide. "DK: TV 2" is spelled "tv2", which is another station in each country, so the Norwegian
// one is refused; "itv1" and "tnt sports1" don't fit that pattern and are accepted.
test.each([
  ['DE: RTL HD', ['RTL.fr', 'RTL.de'], 'RTL.de'],
  ['[UK] ITV1', ['ITV1.uk'], 'ITV1.uk'],
  ['DE: RTL (HEVC) (50fps)', ['RTL.de'], 'RTL.de'],
  ['AT| NOVA LQ', ['Nova.gr', 'Nova.de'], 'Nova.de'],
  ['ARG - TELEFE', ['Telefe.ar'], 'Telefe.ar'],
  ['DAVE HD (UK)', ['Dave.uk'], 'Dave.uk'],
  ['IT| LA7', ['La7'], 'La7'],
  ['PL: DAVE', ['Dave.uk'], undefined],
  ['UK: ITV +1', ['ITV 1.uk', 'ITV.uk'], undefined],
  ['ITV +1', ['ITV 1.uk', 'ITV.uk'], undefined],
  ['DE: SPORT1+ HD', ['Sport1.de', 'Sport1+.de'], 'Sport1+.de'],
  ['NAT GEO WILD EN VIVO', ['Nat Geo Wild.es', 'Nat Geo Wild.mx'], 'Nat Geo Wild.es'],
  ['FR: CANAL+ SPORT', ['Canal+ Sport.pl', 'Canal Sport.fr'], 'Canal Sport.fr'],
  ['EX-YU: NOVA', ['Nova.bg', 'Nova.hr'], 'Nova.hr'],
  ['UK: TYC SPORTS', ['TyC Sports.ar', 'TyC-Sports.ar'], 'TyC Sports.ar'],
  ['NL: BBC ONE', ['BBC One.uk'], 'BBC One.uk'],
  ['NL: ITV 1', ['ITV1.uk'], 'ITV1.uk'],
  ['NL: TV5 MONDE', ['TV5 Monde.fr'], 'TV5 Monde.fr'],
  ['NL: TNT SPORTS 1', ['TNT Sports 1.uk'], 'TNT Sports 1.uk'],
  ['DK: TV 2', ['TV 2.no'], undefined],
  ['DK: KANAL 5', ['Kanal 5.se'], undefined],
  ['TR: BEIN SPORTS 1', ['beIN Sports 1.fr'], undefined],
  ['BE-NL: RTL', ['RTL.de'], undefined],
  ['ES: TELE 5 SPORT', ['Telecinco Sport.de'], undefined],
  ['ES: TELE 5', ['Tele 5.de', 'Telecinco.es'], 'Telecinco.es'],
  ['IT: SKY SPORT 1', ['Sky Sport 1.ch', 'Sky Sport Uno.it'], 'Sky Sport Uno.it'],
  ['EN DIRECT: TF1', ['TF1.fr'], 'TF1.fr'],
  ['GR OPEN TV HD', ['Open TV.it', 'Open TV.gr'], 'Open TV.gr'],
])('one word is enough at home: %s among %j', (name, keys, expected) => {
  expect(find({ name }, guideWithCountries(keys))[0]).toBe(expected && `g: ${expected}`);
});

// Short words of a group may be codes of countries or plain words: "DE" is Germany in "DOCS | DE"
// but not in "CHAINES DE LA TNT", and "IN DIRETTA" isn't about India. Where the country itself is
// missing its language helps, so "USA| SPORT" leads to the British channel.
test.each([
  ['Films en Series', 'nl'],
  ['Canales de documentales', 'nl'],
  ['INFO ET SPORT', 'nl'],
  ['CHAINES DE LA TNT', 'nl'],
  ['UK GENERAL', 'uk'],
  ['ES DEPORTES', 'es'],
  ['DOCS | DE', 'de'],
  ['MOVIES UK HD', 'uk'],
  ['CHAINES FRANCE HD', 'fr'],
  ['BE ▸ FR', 'fr'],
  ['SCHWEIZ', 'de'],
  ['USA| SPORT', 'uk'],
  ['EN DIRECT', 'nl'],
  ['EN VIVO HD', 'nl'],
  ['IN DIRETTA', 'nl'],
  ['EN DIRECT FR', 'fr'],
  ['FRENCH OPEN', 'nl'],
  ['MEXICO GP', 'nl'],
  ['ENGLISH PREMIER LEAGUE', 'uk'],
  ['PREMIER LEAGUE UK', 'uk'],
  ['WORLD CUP FRANCE', 'fr'],
])('in the group "%s" a channel that many countries have is that of %s', (groupName, country) => {
  // The Dutch one is first, so "nl" as a result means that the group told nothing. Those of "ee"
  // and "in" are never expected: they are there to be chosen wrongly.
  const keys = ['nl', 'uk', 'de', 'es', 'ee', 'fr', 'in'].map((each) => `Discovery.${each}`);
  const [found] = find({ name: 'Discovery HD', groupName }, guideWithCountries(keys));
  expect(found).toBe(`g: Discovery.${country}`);
});

// A country that is certain rules out the others, so "UK| SPORT" finds nothing. Words that only
// hint at one, as in "UK GENERAL", rule nobody out, and the first channel of the guide is taken.
test.each([
  ['UK GENERAL', 'Discovery.fr'],
  ['UK| SPORT', undefined],
  ['GERMANY SPORT', undefined],
  ['GERMANY BUNDESLIGA', undefined],
  ['ENGLISH PREMIER LEAGUE', 'Discovery.fr'],
  ['ITALIAN SERIE A', 'Discovery.fr'],
])('in the group "%s" a channel that only others have is %s', (groupName, expected) => {
  // It takes two countries here. With one alone the channel would count as the same everywhere,
  // since "Discovery" is written without a country, and the rows that expect nothing would fail.
  const guide = guideWithCountries(['Discovery.fr', 'Discovery.pl']);
  expect(find({ name: 'Discovery', groupName }, guide)[0]).toBe(expected && `g: ${expected}`);
});

// A group may name both a country and the people it's for, and the latter come first: "DE| EX-YU"
// leads to the Serbian channel. If they have none the country still counts, so "SKY NEWS" among
// "UK| ARABIC" is the British one. Words of a competition, as in "FRENCH OPEN", don't outweigh the
// country in the name.
test.each([
  ['CANAL 5 HD', 'US| LATINO', ['Canal 5.mx'], 'Canal 5.mx'],
  ['US: CANAL 5', 'US| HISPANIC', ['Canal 5.mx'], 'Canal 5.mx'],
  ['ARENA SPORT 1', 'DE| EX-YU', ['Arena Sport 1.rs'], 'Arena Sport 1.rs'],
  ['BEIN SPORTS 1', 'FR| MAGHREB', ['beIN Sports 1.fr', 'beIN Sports 1.qa'], 'beIN Sports 1.qa'],
  ['BEIN SPORTS 1', 'FR| ARABES', ['beIN Sports 1.qa'], 'beIN Sports 1.qa'],
  ['EUROSPORT 1', 'TÜRKISCH', ['Eurosport 1.de', 'Eurosport 1.tr'], 'Eurosport 1.tr'],
  ['DIGI SPORT 1', 'DE| RUMÄNISCH', ['Digi Sport 1.hu', 'Digi Sport 1.ro'], 'Digi Sport 1.ro'],
  ['CANAL 11', 'FR| PORTUGAIS', ['Canal 11.pt'], 'Canal 11.pt'],
  ['SKY NEWS', 'UK| ARABIC', ['Sky News.it', 'Sky News.uk'], 'Sky News.uk'],
  ['ES: DAZN 1', 'ES| ENGLISH PREMIER LEAGUE', ['DAZN 1.uk', 'DAZN 1.es'], 'DAZN 1.es'],
  ['UK: EUROSPORT 1', 'UK| FRENCH OPEN', ['Eurosport 1.fr', 'Eurosport 1.uk'], 'Eurosport 1.uk'],
  ['IN: TLC', 'IN| ENGLISH', ['TLC.uk', 'TLC.in'], 'TLC.in'],
  ['TLC', 'INDIA ENGLISH', ['TLC.uk', 'TLC.in'], 'TLC.in'],
  ['RTL', 'DE| EXYU', ['RTL.de', 'RTL.hr'], 'RTL.hr'],
  ['ARENA SPORT 1', 'EXYU SPORT', ['Arena Sport 1.si'], 'Arena Sport 1.si'],
  ['NOVA SPORTS 1', 'BALKAN', ['Nova Sports 1.gr'], 'Nova Sports 1.gr'],
  ['BEIN SPORTS 1', 'EU| ARABIC', ['beIN Sports 1.fr', 'beIN Sports 1.qa'], 'beIN Sports 1.qa'],
  ['DK: TV 2', 'DENMARK & NORWAY', ['TV 2.no'], undefined],
  ['TV 2', 'DK| NORDIC', ['TV 2.no', 'TV 2.dk'], 'TV 2.dk'],
  ['BEIN SPORTS 1', 'TR| SPORT', ['beIN Sports 1.fr'], undefined],
  ['TNT SPORTS', 'UK GENERAL', ['TNT Sports.mx', 'TNT Sports 1.uk'], 'TNT Sports 1.uk'],
])('%s among "%s" has the programmes of its people: of %j', (name, groupName, keys, expected) => {
  const guide = guideWithCountries(keys);
  expect(find({ name, groupName }, guide)[0]).toBe(expected && `g: ${expected}`);
  // Whichever guide comes first.
  const guides = keys.map((key) => guideWithCountries([key]));
  // Alone in its guide, each channel is the best one there, so only its likeness can put the right
  // one first. With two possible homes, one spelled alike from the first has 3, and one from the
  // second has 3 - 1/2 = 2.5. All guides are called "g", so the expected text is the same as for
  // one guide.
  expect(find({ name, groupName }, ...guides)[0]).toBe(expected && `g: ${expected}`);
});

// The country in the id counts where the guide has such a channel, so "TUDN" is the American one
// despite the group. For "CANAL 5" there's no American one, and the Mexican one has to win over
// both the British one and the one that tells no country.
test.each([
  ['TUDN', 'tudnhd.us', ['TUDN.mx', 'TUDN.us'], 'TUDN.us'],
  ['CANAL 5', 'canal5.us', ['Canal 5.uk', 'Canal 5', 'Canal 5.mx'], 'Canal 5.mx'],
])('among "US| LATINO" %s with the id "%s" is, of %j, %s', (name, epgChannelId, keys, expected) => {
  // A country in front of the name that the group tells already must not change the result.
  for (const written of [name, `US: ${name}`]) {
    const channel = { name: written, epgChannelId, groupName: 'US| LATINO' };
    expect(find(channel, guideWithCountries(keys))[0]).toBe(`g: ${expected}`);
    const guides = keys.map((key) => guideWithCountries([key]));
    expect(find(channel, ...guides)[0]).toBe(`g: ${expected}`);
  }
});

// An empty channel may be replaced by one from the same country or by one that tells none, such as
// "tf1", but not by the Swiss one.
test.each([
  [['tf1', '(TF1.fr)'], 'tf1'],
  [['tf1', 'TF1.fr'], 'TF1.fr'],
  [['(TF1.fr)', 'TF1HD.fr'], 'TF1HD.fr'],
  // Its own channel says nothing: that of another country would be wrong.
  [['TF1.ch', '(TF1.fr)'], undefined],
])('of the guide channels %j, all called "TF1", a French one is %s', (written, expected) => {
  const channels = written.map((key) => ({
    channelKey: key.replace(/[()]/g, ''),
    displayNames: ['TF1'],
  }));
  const index = new EpgChannelMatchIndex(channels);
  // The brackets stay in this set but not in the ids of the index. "(TF1.fr)" therefore equals no
  // id, and that is what leaves "TF1.fr" without programmes.
  const guide = { id: 'g', index, filledChannels: new Set(written) };
  // A bare country and one among other words must both keep the Swiss channel out, even though "UK
  // GENERAL" above let a foreign one in.
  for (const groupName of ['FR', 'FR GENERAL']) {
    expect(find({ name: 'TF1 HD', groupName }, guide)[0]).toBe(expected && `g: ${expected}`);
  }
});

// What looks like a country may belong to the name: "5USA" is a British channel, and in "DE: BR"
// the second word is the channel, not Brazil. What follows "GLOBO" counts as well, so "PE" isn't
// given "RS".
test.each([
  ['UK: ITV 1', 'ITV1 (UK)'],
  ['ITV1 HD (UK)', 'ITV1 (UK)'],
  ['BE: EUROSPORT 1', 'Eurosport 1 (BE)'],
  ['5USA', '5 USA (UK)'],
  ['IT: LA7', 'IT: La 7'],
  ['BR: GLOBO PE', undefined],
  ['DE: BR', 'BR (DE)'],
  ['SPORT1+ (DE)', undefined],
])('where a guide writes the country beside each name, %s is %s', (name, expected) => {
  // The country beside the name is read before the id. The French Eurosport stands before the
  // Belgian one, so "BE: EUROSPORT 1" passes only if that country is used.
  const guide = guideOf('g', [
    'Eurosport 1 (FR)',
    'Eurosport 1 (BE)',
    'ITV1 (UK)',
    '5 USA (UK)',
    'IT: La 7',
    'Globo RS (BR)',
    'SR (DE)',
    'BR (DE)',
    'Sport1 (DE)',
  ]);
  expect(find({ name }, guide)[0]).toBe(expected && `g: ${expected}`);
});

// The call sign, the network and the city work together. "ABC 7 NEW YORK" has no call sign and is
// found by its city, but "ABC 13 HOUSTON (KTRK)" isn't given the ABC of another city. The 7 is in
// no guide name and must not get in the way.
test.each([
  ['US: ABC 7 NEW YORK (WABC)', 'ABC (WABC) New York, NY'],
  ['US: CW 5 LA (KTLA) HD', 'The CW (KTLA) Los Angeles, CA'],
  ['US: ABC 7 KABC HD', 'ABC (KABC) Los Angeles, CA'],
  ['US: ABC 7 NEW YORK', 'ABC (WABC) New York, NY'],
  ['US: NBC (KTVZ) BEND OR', 'NBC (KTVZ) Bend, OR'],
  ['US: ABC 13 HOUSTON (KTRK)', undefined],
  ['US: DISNEY (KIDS)', undefined],
])('%s is the American station "%s"', (name, expected) => {
  // "KTVZ" belongs to two networks, with the wrong one first, so the call sign alone can't decide.
  // "KIDS" has the form of a call sign, but sharing it doesn't make Disney Nickelodeon.
  const guide = guideOf('g', [
    'ABC (KABC) Los Angeles, CA',
    'The CW (KTLA) Los Angeles, CA',
    'ABC (WABC) New York, NY',
    'The CW (KTVZ) Bend, OR',
    'NBC (KTVZ) Bend, OR',
    'Nickelodeon (KIDS)',
  ]);
  expect(find({ name }, guide)[0]).toBe(expected && `g: ${expected}`);
});

test('how a channel is found counts before the order of the guides', () => {
  // The guide named "other" belongs to another source than the channel, while the first two name
  // none. In the second guide the empty "(news one)" comes before a filled channel of the same
  // name.
  const guides = [
    guideOf('first', ['News 1', 'News Channel One']),
    guideOf('second', ['(news one)', 'News One HD', 'one.tv']),
    guideOf('other', ['one.tv'], 's2'),
  ];
  // The spaces around the id are deliberate: it has to match "one.tv" all the same.
  const channel = { name: 'News One HD', epgChannelId: ' one.tv ', sourceId: 's1' };
  // The whole list is compared, so it also shows what is left out: the guide of the other source
  // and the empty channel. The match by id comes first, then the one by name from the same guide,
  // and the first guide is last.
  expect(find(channel, ...guides)).toEqual([
    'second: one.tv',
    'second: News One HD',
    'first: News 1',
  ]);
});

test('a part of the name counts after the whole, whichever guide comes first', () => {
  // Each guide has one channel, so the shorter name is the best the first guide can offer. Only a
  // comparison across guides puts it behind.
  const guides = [guideOf('first', ['BBC One East']), guideOf('second', ['BBC One East Midlands'])];
  expect(find({ name: 'BBC ONE EAST MIDLANDS' }, ...guides)[0]).toBe(
    'second: BBC One East Midlands',
  );
});

// A channel from the very country has a likeness of at least 2, one that merely shares the
// language at most 1, even if spelled alike. So "Sky Sport Uno.it" wins over "Sky Sport 1.ch".
// Where the ids tell no country the spelling adds 1: "NTV" is written as one word, "n-tv" as two.
test.each([
  ['IT: SKY SPORT 1', 'italian: Sky Sport Uno.it'],
  ['DE: TELE 5', 'german: Tele 5'],
  ['TR: NTV', 'turkish: NTV'],
])('of several guides that of its country has %s', (name, expected) => {
  // The wrong guide comes before the right one for each row. The id is set after the spread, as it
  // would otherwise be "g" for both guides made by that helper.
  const guides = [
    { ...guideWithCountries(['Sky Sport 1.ch']), id: 'swiss' },
    guideOf('spanish', ['Telecinco']),
    { ...guideWithCountries(['Sky Sport Uno.it']), id: 'italian' },
    guideOf('german', ['Tele 5', 'n-tv']),
    guideOf('turkish', ['NTV']),
  ];
  expect(find({ name }, ...guides)[0]).toBe(expected);
});
