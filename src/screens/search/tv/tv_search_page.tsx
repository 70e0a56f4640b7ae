/*
 * Holds the typed text and passes it to the query display and the results, while on-screen keys
 * and a real keyboard change it through the same edit function. The display follows each change at
 * once, but the results wait for a settled copy. A text of nothing but spaces brings the fallback.
 */
import { type KeyboardEvent, useState } from 'react';
import { useSettledText } from '../../../core/environment/use_settled_text.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { appendSpace, charactersOf, deleteLast } from '../typed_text.ts';
import { TvOnScreenKeyboard } from './tv_on_screen_keyboard.tsx';
import { TvSearchFallback } from './tv_search_fallback.tsx';
import styles from './tv_search_page.module.css';
import { TvSearchQueryDisplay } from './tv_search_query_display.tsx';
import { TvSearchResults } from './tv_search_results.tsx';

const SETTLING_MS = 320;

/** Search with a remote: keys beside what they find. */
export function TvSearchPage({ initialQuery }: { readonly initialQuery: string }) {
  const { shell } = useTexts();
  const [text, edit] = useTypedText(initialQuery);
  // Trimmed before it settles, so "bbc " still asks for "bbc".
  const query = useSettledText(text.trim(), SETTLING_MS);
  const typeOnKeyboard = (event: KeyboardEvent) => {
    if (event.ctrlKey || event.altKey || event.metaKey) return;
    if (event.key === 'Backspace') edit(deleteLast);
    else if (event.key === ' ') edit(appendSpace);
    else if (charactersOf(event.key).length === 1) {
      // "K" adds "k", while "Enter" has five characters and goes on to the focused element.
      edit((old) => old + event.key.toLowerCase());
    } else return;
    // Elsewhere a space presses what has the focus.
    event.preventDefault();
    // This handler runs in the capture phase, so stopping here keeps the key from the focused
    // element below.
    event.stopPropagation();
  };
  return (
    <main className={styles.page} aria-label={shell.search} onKeyDownCapture={typeOnKeyboard}>
      <TvSearchQueryDisplay text={text} />
      <div className={styles.panes}>
        <TvOnScreenKeyboard
          onCharacter={(character) => edit((old) => old + character)}
          onSpace={() => edit(appendSpace)}
          onBackspace={() => edit(deleteLast)}
          onClear={() => edit(() => '')}
        />
        <div className={styles.results}>
          {text.trim() ? (
            <TvSearchResults query={query} isStale={query !== text.trim()} />
          ) : (
            <TvSearchFallback />
          )}
        </div>
      </div>
    </main>
  );
}

/** A new query of the address takes the place of what was typed, unless that says the same already. */
function useTypedText(initialQuery: string) {
  const [text, edit] = useState(initialQuery);
  // The last query of the address, not the text: comparing with the text alone would undo each
  // typed letter.
  const [previous, setPrevious] = useState(initialQuery);
  if (initialQuery !== previous) {
    setPrevious(initialQuery);
    if (initialQuery !== text) edit(initialQuery);
  }
  return [text, edit] as const;
}
