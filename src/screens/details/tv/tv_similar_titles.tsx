/*
 * Shows similar titles as a rail of the home's own cards, with the home's actions. The cards want
 * a FocusedTitle to report to; the one made here ignores the colours but still prefetches the
 * details of a title, so that opening it leaves less to wait for.
 */
import { useMemo } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { TitledCardRail } from '../../../orvy_design/cards/titled_card_rail.tsx';
import { useProviders } from '../../../platform/providers/react.tsx';
import { useHomeActions } from '../../home/actions/use_home_actions.ts';
import { HomeCard } from '../../home/tv/home_card.tsx';
import { titleCardRailHeight } from '../../home/tv/row_heights.ts';
import type { FocusedTitle } from '../../home/tv/use_focused_title.ts';
import { scheduleDetailsPrefetch } from '../../titles/prefetch_title_details.ts';
import type { DetailsModel } from '../details_model.ts';
import { useSimilarTitles } from '../use_similar_titles.ts';
import styles from './tv_details.module.css';

export function TvSimilarTitles({ model }: { model: DetailsModel }) {
  const { details } = useTexts();
  const providers = useProviders();
  const actions = useHomeActions();
  const titles = useSimilarTitles(model);
  // The page keeps the colours of its own title.
  const focusedTitle = useMemo<FocusedTitle>(
    () => ({
      color: () => {},
      uncolor: () => {},
      warmUp: (title) => scheduleDetailsPrefetch(providers, title, true),
    }),
    [providers],
  );
  // Stands after the hooks, which React needs in the same order at each render. The list may be
  // empty at first and fill once the home has its rows.
  if (titles.length === 0) return null;
  return (
    <TitledCardRail
      title={details.similarTitles}
      rowHeight={titleCardRailHeight}
      cards={titles.map((title) => (
        <div key={title.key} className={styles.similar}>
          <HomeCard title={title} actions={actions} focusedTitle={focusedTitle} />
        </div>
      ))}
    />
  );
}
