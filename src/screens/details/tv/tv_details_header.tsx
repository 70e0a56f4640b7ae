/*
 * Stacks the head of a title's page on a TV: the logo, the facts, the overview and the row of
 * actions, each entering after the one before by its index. It decides little itself, as the
 * texts, the play button and the actions all come ready in the model.
 */
import { TitleLogo } from '../../../orvy_design/hero/title_logo.tsx';
import { StaggeredEntrance } from '../../../orvy_design/motion/staggered_entrance.tsx';
import { FittingLines } from '../../../orvy_design/text/fitting_lines.tsx';
import type { DetailsModel } from '../details_model.ts';
import { TitleFactsLine } from '../facts/title_facts_line.tsx';
import styles from './tv_details.module.css';
import { TvDetailsActionRow } from './tv_details_action_row.tsx';

/** What is said of a title over the foot of its picture, and what can be done with it. */
export function TvDetailsHeader({ model }: { model: DetailsModel }) {
  const { title, logo, details } = model;
  // The indexes are fixed. Without an overview, step 2 is left out and the actions still enter at
  // step 3, so they do not shift when a text is missing.
  return (
    <header className={styles.header}>
      <StaggeredEntrance index={0}>
        <TitleLogo
          title={title}
          logoUrl={logo.url}
          isLogoPending={logo.isPending}
          maxHeight={88}
          maxWidth={560}
          maxLines={2}
        />
      </StaggeredEntrance>
      <StaggeredEntrance index={1}>
        <div className={styles.facts}>
          <TitleFactsLine model={model} />
        </div>
      </StaggeredEntrance>
      {details.overview && (
        <StaggeredEntrance index={2}>
          <div className={styles.overview}>
            <FittingLines text={details.overview} maxLines={4} />
          </div>
        </StaggeredEntrance>
      )}
      <StaggeredEntrance index={3}>
        <TvDetailsActionRow playButton={model.playButton} actions={model.actions} />
      </StaggeredEntrance>
    </header>
  );
}
