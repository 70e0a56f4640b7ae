const utf8 = new TextDecoder();
const latin1 = new TextDecoder('latin1');

/** Text of somebody who doesn't say how it is written. */
export function decodeUnlabelled(bytes: Uint8Array): string {
  const text = utf8.decode(bytes);
  if (!text.includes('\uFFFD')) return text;
  const otherText = decodeLatin1(bytes);
  return isLatin1(text, otherText) ? otherText : text;
}

export function decodeLatin1(bytes: Uint8Array): string {
  // Only in streams does Node know the signs that Windows added. An editor may have put the mark of UTF-8 in front.
  return latin1.decode(bytes, { stream: true }).replace(/^ï»¿/, '');
}

/**
 * Whether a text is no UTF-8 but Latin-1, judged by how it reads in both. Where it has letters that are good
 * UTF-8, one was merely cut in two.
 */
export function isLatin1(asUtf8: string, asLatin1: string): boolean {
  const hasGoodLetters = /[^\0-\x7F\uFFFD]/.test(asUtf8) || asLatin1.includes('ï¿½');
  return asUtf8.includes('\uFFFD') && !hasGoodLetters;
}
