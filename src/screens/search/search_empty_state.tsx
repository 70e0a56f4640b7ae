/*
 * Fills the search page while there is no query: a card with a short explanation, the three kinds
 * of results and a note about the history. It holds no state and takes no input; its words come
 * from the shared texts, so it follows the language of the app.
 */
import history from '@material-symbols/svg-400/rounded/history.svg';
import channels from '@material-symbols/svg-400/rounded/live_tv.svg';
import movies from '@material-symbols/svg-400/rounded/movie.svg';
import search from '@material-symbols/svg-400/rounded/search.svg';
import series from '@material-symbols/svg-400/rounded/tv.svg';
import { useTexts } from '../../core/texts/use_texts.ts';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import styles from './search_empty_state.module.css';

/** Before anything was searched for. */
export function SearchEmptyState() {
  // The title is the shell's own word for the search, the same one that labels the page around it;
  // the rest comes from the search texts.
  const { shell, search: texts } = useTexts();
  return (
    <div className={styles.place}>
      <section className={styles.card}>
        <span className={styles.mark}>
          <Icon image={search} size={30} />
        </span>
        <h1 className={styles.title}>{shell.search}</h1>
        <p className={styles.text}>{texts.howTo}</p>
        <div className={styles.tabs}>
          <SearchEmptyStateTab icon={movies} label={texts.movies} />
          <SearchEmptyStateTab icon={series} label={texts.series} />
          <SearchEmptyStateTab icon={channels} label={texts.channels} />
        </div>
        <div className={styles.history}>
          <Icon image={history} size={22} />
          <div>
            <p className={styles.historyTitle}>{texts.historySoon}</p>
            <p className={styles.text}>{texts.historyPlace}</p>
          </div>
        </div>
      </section>
    </div>
  );
}

/**
 * Looks like a tab but is a plain span without a handler: it names a kind of result and can't be
 * pressed or focused.
 */
function SearchEmptyStateTab({ icon, label }: { icon: string; label: string }) {
  return (
    <span className={styles.tab}>
      <Icon image={icon} size={18} />
      {label}
    </span>
  );
}
