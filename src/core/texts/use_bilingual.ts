import type { Bilingual } from './text_table.ts';
import { useTexts } from './use_texts.ts';

/** Reads texts that stand outside of the app's tables in its language. */
export function useBilingual(): (text: Bilingual) => string {
  const { localeName } = useTexts();
  return ([english, french]) => (localeName === 'en' ? english : french);
}
