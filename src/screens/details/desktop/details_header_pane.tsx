/*
 * Builds the header of a title's desktop page from its model: logo, facts, overview and a row of
 * actions. Each part is wrapped in a staggered reveal with a fixed index. Nothing is fetched or
 * decided here; the model brings the texts, the finished play button and the handlers.
 */
import favoriteIcon from '@material-symbols/svg-400/rounded/favorite-fill.svg';
import notFavoriteIcon from '@material-symbols/svg-400/rounded/favorite.svg';
import clearIcon from '@material-symbols/svg-400/rounded/history_toggle_off.svg';
import replayIcon from '@material-symbols/svg-400/rounded/replay.svg';
import sourcesIcon from '@material-symbols/svg-400/rounded/video_library.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { DesktopHeroActionPill } from '../../../orvy_design/controls/desktop_hero_action_pill.tsx';
import { DesktopHeroIconPill } from '../../../orvy_design/controls/desktop_hero_icon_pill.tsx';
import { TitleLogo } from '../../../orvy_design/hero/title_logo.tsx';
import { StaggeredListReveal } from '../../../orvy_design/motion/staggered_list_reveal.tsx';
import type { DetailsModel } from '../details_model.ts';
import { TitleFactsLine } from '../facts/title_facts_line.tsx';
import styles from './desktop_details.module.css';

/**
 * Shared by the three icon pills, so that they stay equal in height.
 */
const PILL_SIZE = 48;

export function DetailsHeaderPane({ model }: { model: DetailsModel }) {
  // The logo's address may be undefined for two reasons, still pending or not there, so isPending
  // is passed along with it for TitleLogo to tell them apart.
  const { title, logo, details } = model;
  // The indices stay as they are when the overview is missing: 2 is then skipped and the actions
  // keep 3. The sections below continue from FIRST_SECTION_INDEX in the desktop view, so a part
  // added here has to stay below that number.
  return (
    <div className={styles.pane}>
      <StaggeredListReveal index={0}>
        <TitleLogo
          title={title}
          logoUrl={logo.url}
          isLogoPending={logo.isPending}
          maxHeight={112}
          maxWidth={520}
          maxLines={2}
        />
      </StaggeredListReveal>
      <StaggeredListReveal index={1}>
        <div className={styles.facts}>
          <TitleFactsLine model={model} />
        </div>
      </StaggeredListReveal>
      {details.overview && (
        <StaggeredListReveal index={2}>
          <p className={styles.overview}>{details.overview}</p>
        </StaggeredListReveal>
      )}
      <StaggeredListReveal index={3}>
        <DesktopDetailsActionRow model={model} />
      </StaggeredListReveal>
    </div>
  );
}

/**
 * The play button arrives as a finished element and is placed as it is, ahead of the other
 * actions.
 */
function DesktopDetailsActionRow({ model: { playButton, actions } }: { model: DetailsModel }) {
  const { candidates, titles, details, progress } = useTexts();
  // A handler is also the sign that its action is offered: where it is undefined, the pill is left
  // out instead of being disabled. Watching again and clearing progress are tested separately, so
  // neither rules out the other here.
  const { isFavorite, watchAgain, clearProgress } = actions;
  // The favourite pill's label names what a press will do, while isActive tells the present state:
  // a favourite offers its removal. Sources can be shown for every title, so that pill has no
  // condition.
  return (
    <div className={styles.actions}>
      {playButton}
      <DesktopHeroActionPill
        icon={sourcesIcon}
        label={candidates.whereToWatch}
        tone="ghost"
        testId="detail:sources"
        onTap={actions.showSources}
      />
      {actions.toggleFavorite && (
        <DesktopHeroIconPill
          icon={notFavoriteIcon}
          activeIcon={favoriteIcon}
          isActive={isFavorite}
          label={isFavorite ? titles.removeFavorite : titles.addFavorite}
          size={PILL_SIZE}
          testId="detail:favorite"
          onTap={actions.toggleFavorite}
        />
      )}
      {watchAgain && (
        <DesktopHeroIconPill
          icon={replayIcon}
          label={details.watchAgain}
          size={PILL_SIZE}
          testId="detail:restart"
          onTap={watchAgain}
        />
      )}
      {clearProgress && (
        <DesktopHeroIconPill
          icon={clearIcon}
          label={progress.clear}
          size={PILL_SIZE}
          testId="detail:clearProgress"
          onTap={clearProgress}
        />
      )}
    </div>
  );
}
