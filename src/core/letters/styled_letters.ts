/** Letters and digits that providers use as fonts, above the plain ones they stand for. */
const STYLED_ROWS = [
  ['ᴬᴮᴰᴱᴳᴴᴵᴶᴷᴸᴹᴺᴼᴾᴿᵀᵁⱽᵂ', 'ABDEGHIJKLMNOPRTUVW'],
  ['ᵃᵇᶜᵈᵉᶠᵍʰⁱʲᵏˡᵐⁿᵒᵖʳˢᵗᵘᵛʷˣʸᶻ', 'abcdefghijklmnoprstuvwxyz'],
  ['⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻', '0123456789+-'],
  ['₀₁₂₃₄₅₆₇₈₉', '0123456789'],
  ['ᴀʙᴄᴅᴇꜰɢʜɪᴊᴋʟᴍɴᴏᴘʀꜱᴛᴜᴠᴡʏᴢ', 'ABCDEFGHIJKLMNOPRSTUVWYZ'],
] as const;

const PLAIN_CHARACTERS = new Map(
  STYLED_ROWS.flatMap(([styled, plain]) =>
    Array.from(styled, (character, index) => [character, plain.charAt(index)] as const),
  ),
);

/** Other small capitals are letters of real alphabets, unless one of these is in the text too. */
const STYLED =
  /[\u00b2\u00b3\u00b9\u02b0-\u02ff\u1d00-\u1dbf\u2070-\u209f\u2c60-\u2c7f\ua730-\ua736\ud835]/;

/** Where "ꜰ" is missing people take it from another alphabet: "ғʀᴇɴᴄʜ". */
const BORROWED_F = /(?<![а-ґҕ-ӿ])ғ(?![а-ґҕ-ӿ])/g;

const FIRST_MATHEMATICAL_LETTER = 0x1d400;
const FIRST_MATHEMATICAL_DIGIT = 0x1d7ce;
const LAST_MATHEMATICAL_DIGIT = 0x1d7ff;
const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz';

/** Turns styled letters and digits ("ᴺᴱᵂ", "𝐍𝐞𝐰") into plain ones. */
export function foldStyledLetters(text: string): string {
  if (!STYLED.test(text)) return text;
  return Array.from(text.replace(BORROWED_F, 'ꜰ'), plainCharacter).join('');
}

function plainCharacter(character: string): string {
  const codePoint = character.codePointAt(0) ?? 0;
  if (codePoint < FIRST_MATHEMATICAL_LETTER || codePoint > LAST_MATHEMATICAL_DIGIT) {
    return PLAIN_CHARACTERS.get(character) ?? character;
  }
  if (codePoint >= FIRST_MATHEMATICAL_DIGIT) {
    return String((codePoint - FIRST_MATHEMATICAL_DIGIT) % 10);
  }
  // The block repeats the alphabet, capitals first, once for each style.
  return ALPHABET.charAt((codePoint - FIRST_MATHEMATICAL_LETTER) % ALPHABET.length);
}
