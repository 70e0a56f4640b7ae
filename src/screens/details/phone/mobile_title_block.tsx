/*
 * Shows the title with its facts below, or boxes of a similar size while the headline loads. Both
 * variants share the same two entrances, so the placeholder and the real texts come in alike, the
 * second line slightly after the first.
 */
import starIcon from '@material-symbols/svg-400/rounded/star-fill.svg';
import { uiLocaleProvider } from '../../../core/texts/app_locale.ts';
import { formatOneDecimal } from '../../../core/texts/format_one_decimal.ts';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { StaggeredReveal } from '../../../orvy_design/motion/staggered_reveal.tsx';
import { SkeletonBox } from '../../../orvy_design/skeleton/skeleton_box.tsx';
import { ClampedText } from '../../../orvy_design/text/clamped_text.tsx';
import { radii } from '../../../orvy_design/theme/app_theme.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import type { Headline } from '../details_page_frame.tsx';
import styles from './phone.module.css';

const FIRST = { start: 0.12, length: 0.62, slide: 14 };
/**
 * Begins 0.06 after the first line, with the same length and slide.
 */
const SECOND = { start: 0.18, length: 0.62, slide: 14 };

export function MobileTitleBlock(props: Headline & { readonly rating: number | undefined }) {
  const { title, metaLine, rating } = props;
  // Decides how the rating is written, for example which decimal separator it gets.
  const locale = useProvider(uiLocaleProvider);
  // The row of facts appears if either a line of facts or a rating is there. The rating is
  // compared with undefined, so a rating of 0 is still shown. A long title is held to three lines.
  return (
    <div className={styles.titleBlock}>
      <StaggeredReveal {...FIRST}>
        <h1 className={styles.title}>
          <ClampedText text={title} maxLines={3} />
        </h1>
      </StaggeredReveal>
      {(metaLine || rating !== undefined) && (
        <StaggeredReveal {...SECOND} className={styles.facts}>
          {rating !== undefined && (
            <span className={styles.rating}>
              <Icon image={starIcon} size={15} />
              {formatOneDecimal(rating, locale)}
            </span>
          )}
          <span className={styles.metaLine}>{metaLine}</span>
        </StaggeredReveal>
      )}
    </div>
  );
}

/**
 * Stands in the same block as the real title, so the layout around it stays put when the two are
 * exchanged.
 */
export function MobileTitleSkeleton() {
  return (
    <div className={styles.titleBlock}>
      <StaggeredReveal {...FIRST}>
        <SkeletonBox width={170} height={24} cornerRadius={radii.input} />
      </StaggeredReveal>
      <StaggeredReveal {...SECOND} className={styles.facts}>
        <SkeletonBox width={110} height={13} cornerRadius={radii.input} />
      </StaggeredReveal>
    </div>
  );
}
