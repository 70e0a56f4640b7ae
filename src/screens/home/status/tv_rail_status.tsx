/*
 * Tells at the foot of the rail that the session is offline and that sources have issues. The two
 * items read their own providers and know nothing of each other, so none, one or both may show.
 * Only the issue can take the focus; the offline notice is a plain status for screen readers.
 */
import cloudOff from '@material-symbols/svg-400/rounded/cloud_off-fill.svg';
import error from '@material-symbols/svg-400/rounded/error-fill.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { radii } from '../../../orvy_design/theme/app_theme.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import { unseenSourceIssuesProvider } from '../../../sources/problems/unseen_source_issues.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import { homeOfflineSessionProvider } from './home_session.ts';
import { summarizeSourceIssues } from './source_issue_summary.ts';
import styles from './tv_rail_status.module.css';

/** The foot of a TV's rail. Its texts appear as the rail widens. */
export function TvRailStatus() {
  return (
    <>
      <TvRailOfflineItem />
      <TvRailSourceIssueItem />
    </>
  );
}

function TvRailOfflineItem() {
  const { home } = useTexts();
  // The provider is read before the return and no hook follows it, so the order of hooks stays the
  // same whether the item shows or not.
  if (!useProvider(homeOfflineSessionProvider)) return null;
  return (
    <div role="status" className={`${styles.item} ${styles.offline}`}>
      <span className={styles.icon}>
        <Icon image={cloudOff} size={22} />
      </span>
      <div className={styles.texts}>
        <p>{home.offline}</p>
      </div>
    </div>
  );
}

function TvRailSourceIssueItem() {
  const texts = useTexts();
  const router = useRouter();
  // One summary stands for the whole list: it brings the two texts and the route that a press
  // pushes. Without a summary nothing is drawn, and there is nothing to focus here.
  const issue = summarizeSourceIssues(texts, useProvider(unseenSourceIssuesProvider));
  if (!issue) return null;
  return (
    <div className={styles.issue}>
      <TvFocusable
        region="tv-rail"
        label="rail:source-issue"
        borderRadius={radii.input}
        onSelect={() => void router.push(issue.route)}
      >
        <div className={styles.item}>
          <span className={styles.icon}>
            <Icon image={error} />
          </span>
          <div className={styles.texts}>
            <p>{issue.detail}</p>
            <p className={styles.status}>{issue.status}</p>
          </div>
        </div>
      </TvFocusable>
    </div>
  );
}
