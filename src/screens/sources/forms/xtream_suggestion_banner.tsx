/*
 * Asks whether to use the account found in a playlist address, with one button for each answer. It
 * keeps no state, so hiding it after an answer is up to the caller. The `status` role lets screen
 * readers announce it without moving the focus.
 */
import type { Ref } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { FilledButton, TextButton } from '../../../orvy_design/controls/button.tsx';
import styles from './source_form.module.css';

interface XtreamSuggestionBannerProps {
  /**
   * Gives the caller the section element itself.
   */
  readonly ref: Ref<HTMLElement>;
  readonly onAccepted: () => void;
  readonly onDeclined: () => void;
}

export function XtreamSuggestionBanner(props: XtreamSuggestionBannerProps) {
  const { ref, onAccepted, onDeclined } = props;
  const { sourcePages: words } = useTexts();
  return (
    <section ref={ref} className={styles.suggestion} role="status">
      <div>
        <h2>{words.suggestion}</h2>
        <p>{words.suggestionDetail}</p>
      </div>
      <div className={styles.choices}>
        <FilledButton onPressed={onAccepted}>{words.acceptSuggestion}</FilledButton>
        <TextButton onPressed={onDeclined}>{words.declineSuggestion}</TextButton>
      </div>
    </section>
  );
}
