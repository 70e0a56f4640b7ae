/*
 * Checks which catalogue entries a search may show, from both sides: harmless names with
 * adult-looking words must be found, and adult ones must stay hidden. Each expectation filters a
 * list down to the entries that break the rule and compares it with an empty array, so a failure
 * names the culprits.
 */
import { expect, test } from 'vitest';
import { entryOf } from '../search_index/testing/entries.ts';
import { isForEverybody, isFoundByEverybody } from './is_for_everybody.ts';

/**
 * Trims the indentation around each line but keeps the spaces within a name.
 */
const linesOf = (text: string): string[] => text.trim().split(/\s*\n\s*/);
const isFound = (title: string, groupTitle?: string) =>
  isFoundByEverybody(entryOf(title, { groupTitle }));

test('films and series are found by everybody though their names have words of others', () => {
  const titles = linesOf(`
    Sex Education
    FR - SEX EDUCATION (2019) MULTI
    Sex and the City: The Movie
    Sex/Life
    Sexe, mensonges et vidéo
    YOUNG ADULT - 2011
    Young Adult | FR
    Adults (2025)
    xXx
    EN | XXX (2002) 1080p
    xXx : Reactivated
    xXx²: The Next Level
  `);
  // The same names fail both expectations below, so here it is the group that lets them through.
  expect(titles.filter((title) => !isFound(title, 'FILMS & SÉRIES ᴴᴰ'))).toEqual([]);
  // The home shows what nobody asked for.
  expect(titles.filter((title) => isForEverybody(entryOf(title)))).toEqual([]);
  // Here nothing tells what it is.
  expect(titles.filter((title) => isFound(title))).toEqual([]);
});

test('what is for adults stays hidden in any group', () => {
  // Some come close to names in the test above: "XXX (2021)" is hidden, "EN | XXX (2002) 1080p" is
  // found. A changed pattern has to satisfy both lists.
  const titles = linesOf(`
    XXX - Hot Night
    XXX: Night
    xXx - Night
    FR | XXX | Night
    |XXX| Night
    XXX VOD | Night
    XXX Night
    Night XXX
    Studio.21.03.04.Night.XXX.1080p
    XXX
    ##### XXX #####
    Jaws XXX Parody
    [ADULT] Night
    Night (Adult)
    Night | Adults Only
    Film pour adultes - Night
    FR - ADULTES - Nuit
    SEX: Night
    [18+] Night
    [18+] Sex Education
    Night 18+
    Hot Sex
    Sexe amateur
    XXX - Sex
    XXX (2021)
    🔞 Sex Education
    Sex Education (-18)
    X | Young Adult
    ADULT Night
    Adults Only Night
    Films pour adultes Night
    Night 2020 Adult
    Blacked - Sex Education
    Porno Night
  `);
  expect(titles.filter((title) => isFound(title, 'Films'))).toEqual([]);
});

test('so does all that looks like it in groups for adults, whatever they are called', () => {
  const groups = linesOf(`
    FOR ADULTS
    VIP | XXX 4K
    X X X
    A-D-U-L-T
    Films X
    X-Rated
    +18
    FSK18
    21+
    🔞 VIP
    ＸＸＸ
    ᴀᴅᴜʟᴛꜱ
    ADULTOS
    Erwachsene
    DLA DOROSŁYCH
    YETİŞKİN
    Для взрослых
    للكبار فقط
    成人
    Playboy TV
    Reality Kings
    Interdit aux mineurs
    Hot_Sex_VOD
    HOT VOD
    X-VOD
    ❌❌❌
    🅰🅳🆄🅻🆃
  `);
  // The title is one that a group of films lets through, so only the group can hide it here.
  expect(groups.filter((group) => isFound('Sex Education', group))).toEqual([]);
});
