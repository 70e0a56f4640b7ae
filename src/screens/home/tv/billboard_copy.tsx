/*
 * Shows the logo or name of the title, its meta line and its overview, with two motions that don't
 * depend on each other. An animation controller at the top plays the entrance and is shared with
 * the three reveals through the scope. Later titles are moved in by the switch, which goes by the
 * title's key.
 */
import { useEffect } from 'react';
import { titleLogoProvider } from '../../../catalog/tmdb/tmdb_providers.ts';
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { HeroMetaLine } from '../../../orvy_design/hero/hero_meta_line.tsx';
import { TitleLogo } from '../../../orvy_design/hero/title_logo.tsx';
import { motionAwareDuration } from '../../../orvy_design/motion/motion_aware_duration.ts';
import { SlideSwitch } from '../../../orvy_design/motion/slide_switch.tsx';
import {
  RevealAnimationScope,
  StaggeredReveal,
} from '../../../orvy_design/motion/staggered_reveal.tsx';
import { FittingLines } from '../../../orvy_design/text/fitting_lines.tsx';
import { useAnimationController } from '../../../platform/animation/use_animation.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import styles from './tv_billboard.module.css';

const ENTRANCE_MS = 720;
const CHANGE_MS = 420;
/**
 * Together with the starts of 0, 0.1 and 0.2 this ends at 0.6, 0.7 and 0.8, so the three parts
 * overlap and the last is done before 1.
 */
const LENGTH = 0.6;
const SLIDE = 16;

/** What is said of the title, which gives way to the next one. */
export function BillboardCopy({ title }: { title: TmdbListItem }) {
  const entrance = useAnimationController({ durationMs: motionAwareDuration(ENTRANCE_MS) });
  // Runs again only if the controller itself is another one; a new title alone doesn't start the
  // entrance.
  useEffect(() => entrance.forward(), [entrance]);
  return (
    <RevealAnimationScope value={entrance}>
      <div className={styles.stage}>
        <SlideSwitch viewKey={title.key} durationMs={CHANGE_MS} way="7%" className={styles.copy}>
          <Texts title={title} />
        </SlideSwitch>
      </div>
    </RevealAnimationScope>
  );
}

function Texts({ title: item }: { title: TmdbListItem }) {
  const { titles } = useTexts();
  // A missing year becomes an empty text, which keeps the meta parts a list of strings. Without an
  // overview its whole reveal is left out further down.
  const { key, provider, title, mediaType, year = '', rating, overview } = item;
  const logo = useProvider(titleLogoProvider({ id: key, idProvider: provider }));
  return (
    <>
      <StaggeredReveal start={0} length={LENGTH} slide={SLIDE}>
        <TitleLogo
          title={title}
          logoUrl={logo.value}
          isLogoPending={logo.isLoading}
          maxHeight={64}
          maxWidth={420}
          maxLines={1}
        />
      </StaggeredReveal>
      <StaggeredReveal start={0.1} length={LENGTH} slide={SLIDE}>
        <HeroMetaLine
          metaParts={[mediaType === 'tv' ? titles.series : titles.movie, year]}
          rating={rating}
          maxLines={1}
        />
      </StaggeredReveal>
      {overview && (
        <StaggeredReveal start={0.2} length={LENGTH} slide={SLIDE} className={styles.overview}>
          <FittingLines text={overview} maxLines={2} />
        </StaggeredReveal>
      )}
    </>
  );
}
