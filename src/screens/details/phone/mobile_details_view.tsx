/*
 * Fills the phone's frame with what is known about a title: the play button, the overview,
 * episodes, cast and similar titles, leaving out the parts that are empty. The favourite button
 * and the menu are rendered from here too, but end up in the frame's bar through a portal. The
 * model supplies the data and the actions, and an action that is absent takes its control with it.
 */
import favoriteIcon from '@material-symbols/svg-400/rounded/favorite-fill.svg';
import notFavoriteIcon from '@material-symbols/svg-400/rounded/favorite.svg';
import clearIcon from '@material-symbols/svg-400/rounded/history_toggle_off.svg';
import { useContext } from 'react';
import { createPortal } from 'react-dom';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { StaggeredReveal } from '../../../orvy_design/motion/staggered_reveal.tsx';
import { PosterRail } from '../../../orvy_design/rails/poster_rail.tsx';
import { DetailsOverviewText } from '../../../orvy_design/text/details_overview_text.tsx';
import { useHomeActions } from '../../home/actions/use_home_actions.ts';
import type { DetailsActions, DetailsModel } from '../details_model.ts';
import type { DetailsViewProps } from '../details_view.tsx';
import { useSimilarTitles } from '../use_similar_titles.ts';
import { BarActionsSlot } from './bar_actions_slot.ts';
import { DetailsCastRow } from './details_cast_row.tsx';
import { DetailsIconButton } from './details_icon_button.tsx';
import { DetailsSection } from './details_section.tsx';
import { useDetailsSidePadding } from './details_side_padding.ts';
import { OverflowMenuButton } from './overflow_menu_button.tsx';
import styles from './phone.module.css';

const FAVORITE_COLOR = '#e05c6b';

export function MobileDetailsView({ model, episodes }: DetailsViewProps) {
  const { details: texts } = useTexts();
  // Null outside the frame and during its first render, when the bar's element does not exist yet;
  // the buttons wait until it does.
  const slot = useContext(BarActionsSlot);
  const { overview, cast } = model.details;
  // The button and the overview are inset one by one, because the cast and the rails get the full
  // width. The portal moves only the DOM nodes: the bar's buttons still belong to this component
  // and see its contexts.
  return (
    <StaggeredReveal start={0.3} length={0.62} slide={20} className={styles.sections}>
      {slot && createPortal(<BarActions actions={model.actions} />, slot)}
      <div className={styles.inset}>{model.playButton}</div>
      {overview && (
        <DetailsSection title={texts.overview}>
          <div className={styles.inset}>
            <DetailsOverviewText
              text={overview}
              readMoreLabel={texts.readMore}
              readLessLabel={texts.readLess}
            />
          </div>
        </DetailsSection>
      )}
      {episodes}
      {cast.length > 0 && (
        <DetailsSection title={texts.cast}>
          <DetailsCastRow cast={cast} />
        </DetailsSection>
      )}
      <MobileSimilarTitles model={model} />
    </StaggeredReveal>
  );
}

/**
 * A component of its own, so that titles arriving later render this section again and not the
 * whole view.
 */
function MobileSimilarTitles({ model }: { model: DetailsModel }) {
  const { details } = useTexts();
  // The rail takes its padding as a number, so the value behind the side padding is read here
  // instead of using the class.
  const inset = useDetailsSidePadding();
  const { openTitle } = useHomeActions();
  const titles = useSimilarTitles(model);
  // Covers both a search still under way and one without results, so no heading stands above an
  // empty rail. It has to come after the hooks, which must run on every render.
  if (titles.length === 0) return null;
  return (
    <DetailsSection title={details.similarTitles}>
      <PosterRail items={titles} inset={inset} onOpen={(title) => openTitle(title)} />
    </DetailsSection>
  );
}

function BarActions({ actions }: { actions: DetailsActions }) {
  const { titles, details, progress } = useTexts();
  // Either action may be undefined, which means that it is not on offer for this title.
  const { isFavorite, toggleFavorite, clearProgress } = actions;
  // Without progress to clear the menu gets an empty list and then renders nothing, so the bar
  // shows no button that opens an empty menu. Icon, colour and label all follow the same flag, and
  // the label names what a press will do.
  return (
    <StaggeredReveal start={0.22} length={0.62} startScale={0.86} className={styles.barButtons}>
      {toggleFavorite && (
        <DetailsIconButton
          icon={isFavorite ? favoriteIcon : notFavoriteIcon}
          color={isFavorite ? FAVORITE_COLOR : undefined}
          label={isFavorite ? titles.removeFavorite : titles.addFavorite}
          onTap={toggleFavorite}
        />
      )}
      <OverflowMenuButton
        label={details.moreOptions}
        entries={
          clearProgress
            ? [{ icon: clearIcon, text: progress.clear, onSelected: clearProgress }]
            : []
        }
      />
    </StaggeredReveal>
  );
}
