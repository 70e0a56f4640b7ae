/*
 * Draws the featured title as one tall picture with its name, facts and buttons at the foot. The
 * measured size sets the height of the section and also decides between poster and backdrop, and
 * that choice in turn decides whether opening the title carries a flight tag. Taps end in the
 * actions handed in by the parent; favourite and busy states come back through providers, so
 * nothing is kept here.
 */
import info from '@material-symbols/svg-400/rounded/info.svg';
import play from '@material-symbols/svg-400/rounded/play_arrow-fill.svg';
import add from '@material-symbols/svg-400/rounded/playlist_add.svg';
import added from '@material-symbols/svg-400/rounded/playlist_add_check.svg';
import star from '@material-symbols/svg-400/rounded/star-fill.svg';
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useHasBackend } from '../../../core/backend/use_has_backend.ts';
import { uiLocaleProvider } from '../../../core/texts/app_locale.ts';
import { formatOneDecimal } from '../../../core/texts/format_one_decimal.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { NetworkArtwork } from '../../../orvy_design/artwork/network_artwork.tsx';
import { FilledButton } from '../../../orvy_design/controls/button.tsx';
import { PressScaleSurface } from '../../../orvy_design/controls/press_scale_surface.tsx';
import { FocusHighlightFrame } from '../../../orvy_design/focus/focus_highlight_frame.tsx';
import { RowFocusGroup } from '../../../orvy_design/focus/row_focus_group.tsx';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { ProgressCircle } from '../../../orvy_design/progress/progress_circle.tsx';
import { SkeletonBox } from '../../../orvy_design/skeleton/skeleton_box.tsx';
import { ClampedText } from '../../../orvy_design/text/clamped_text.tsx';
import { playHaptic } from '../../../platform/haptics/play_haptic.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import { isFavoriteProvider } from '../../../watch_state/toggle_favorite.ts';
import { homeResolvingItemProvider } from '../../titles/resolving_title.ts';
import { favoriteKeyOf } from '../../titles/use_toggle_favorite.ts';
import type { HomeActions } from '../actions/use_home_actions.ts';
import { heroPictureOf, useHeroSize } from './hero_layout.ts';
import styles from './home_hero.module.css';

interface HomeHeroProps {
  readonly title: TmdbListItem;
  readonly actions: HomeActions;
}

/** The featured title of a phone's home. */
export function HomeHero({ title, actions }: HomeHeroProps) {
  const { titles, home } = useTexts();
  // Picture and box share this one size. With 390 by 700 free, the box is 390 by 514.8, higher
  // than wide, so the poster is taken if there is one.
  const size = useHeroSize();
  const { url, isPoster } = heroPictureOf(title, size);
  // Read even when there is no backend and the button is left out, since a hook can't be called
  // conditionally.
  const isFavorite = useProvider(isFavoriteProvider(favoriteKeyOf(title)));
  const hasBackend = useHasBackend();
  // The same string marks the picture and goes to openTitle, so both must come from here. A
  // backdrop has no tag: the attribute is then left off and the title opens without one.
  const heroTag = isPoster ? `orvy-hero-billboard-${title.key}` : undefined;
  // Shared by the picture and the info button, so both give the same haptic and pass the same tag.
  const open = () => {
    playHaptic('selectionClick');
    actions.openTitle(title, heroTag);
  };
  return (
    <section className={styles.hero} style={{ height: size.height }} aria-label={title.title}>
      <div className={styles.picture} data-flight-tag={heroTag} onClick={open}>
        {url && (
          <NetworkArtwork
            key={url}
            url={url}
            fadeInMs={120}
            placeholder={<SkeletonBox />}
            {...(isPoster ? { targetWidth: 420 } : { alignment: [0, -0.35] })}
          />
        )}
      </div>
      <div className={styles.shade} />
      <div className={styles.foot}>
        <h1 className={styles.title}>
          <ClampedText text={title.title} maxLines={2} />
        </h1>
        <Facts title={title} />
        <RowFocusGroup>
          <div className={styles.controls}>
            <HeroPlayButton title={title} actions={actions} />
            <HeroIconAction icon={info} label={titles.moreInfo} onTap={open} />
            {hasBackend && (
              <HeroIconAction
                icon={isFavorite ? added : add}
                label={home.favorites}
                onTap={() => {
                  // The haptic comes first and doesn't wait for the toggle. The icon changes only
                  // when isFavoriteProvider reports the new state, while the label stays the same
                  // in both states.
                  playHaptic('selectionClick');
                  actions.toggleFavorite(title);
                }}
              />
            )}
          </div>
        </RowFocusGroup>
      </div>
    </section>
  );
}

/** "★ 7.2  ·  Movie  ·  2021" */
function Facts({ title }: { title: TmdbListItem }) {
  // Rating and year may both be missing. Without a rating the star goes too; without a year the
  // filter drops it together with its separator, so a film shows just its kind. A rating of 0 is
  // still shown, because only undefined hides it.
  const { titles } = useTexts();
  const kind = title.mediaType === 'tv' ? titles.series : titles.movie;
  const locale = useProvider(uiLocaleProvider);
  return (
    <p className={styles.facts}>
      {title.rating !== undefined && (
        <span className={styles.rating}>
          <Icon image={star} size={15} />
          {formatOneDecimal(title.rating, locale)}
        </span>
      )}
      <span className={styles.kind}>{[kind, title.year].filter(Boolean).join('  ·  ')}</span>
    </p>
  );
}

function HeroPlayButton({ title, actions }: HomeHeroProps) {
  const { titles } = useTexts();
  // The selector narrows the resolving key to a yes or no for this title, so another title being
  // resolved leaves this button as it is. While busy, a progress circle of the same size as the
  // icon takes its place, which keeps the label from shifting.
  const isBusy = useProvider(homeResolvingItemProvider, (key) => key === title.key);
  return (
    <FilledButton
      className={styles.play}
      aria-disabled={isBusy}
      onPressed={() => {
        playHaptic('lightImpact');
        // What is played is left to the action, which gets a series as well as a film; only the
        // button's label differs between the two, as a series offers its episodes.
        actions.playTitle(title);
      }}
    >
      {isBusy ? <ProgressCircle size={24} color="#fff" /> : <Icon image={play} size={24} />}
      {title.mediaType === 'tv' ? titles.episodes : titles.play}
    </FilledButton>
  );
}

interface HeroIconActionProps {
  readonly icon: string;
  readonly label: string;
  readonly onTap: () => void;
}

/**
 * An icon in a circle with its label below. The surface reports its focus to the function inside,
 * and only the circle is highlighted, not the label. The same label also names the surface, so it
 * must make sense on its own.
 */
function HeroIconAction({ icon, label, onTap }: HeroIconActionProps) {
  return (
    <PressScaleSurface isFocusable label={label} onTap={onTap} className={styles.action}>
      {(isFocused) => (
        <span className={styles.labelled}>
          <FocusHighlightFrame isHighlighted={isFocused} cornerRadius={22}>
            <span className={styles.circle}>
              <Icon image={icon} size={22} />
            </span>
          </FocusHighlightFrame>
          <span className={styles.label}>{label}</span>
        </span>
      )}
    </PressScaleSurface>
  );
}
