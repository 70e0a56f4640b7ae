/*
 * Shows the typed text with a caret behind it, or a hint while it is empty. The role "status" lets
 * a screen reader announce changes without the focus being here.
 */
import search from '@material-symbols/svg-400/rounded/search.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import styles from './tv_search_page.module.css';

/** What was typed so far. */
export function TvSearchQueryDisplay({ text }: { readonly text: string }) {
  const { shell } = useTexts();
  return (
    <div className={styles.query} role="status">
      <Icon image={search} size={22} />
      {text ? (
        <>
          <span className={styles.text}>{text}</span>
          <span className={styles.caret} />
        </>
      ) : (
        <span className={styles.hint}>{shell.searchHint}</span>
      )}
    </div>
  );
}
