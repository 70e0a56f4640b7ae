import { useTexts } from '../../../core/texts/use_texts.ts';

/** What a needed field says once somebody has tried to do without it. */
export function useEmptyFieldText(isIncomplete: boolean): (value: string) => string | undefined {
  const { sourcePages: words } = useTexts();
  return (value) => (isIncomplete && value.trim() === '' ? words.needed : undefined);
}
