/*
 * Draws a card for something already begun: its picture with caption and progress, and two lines
 * below. The entry gives the content, while two providers add whether it is being resolved and
 * whether another device has a hint for it. A press resumes, a long press opens the entry, and the
 * focus colours the page.
 */
import { memo } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ArtworkFallback } from '../../../orvy_design/artwork/artwork_fallback.tsx';
import { NetworkArtwork } from '../../../orvy_design/artwork/network_artwork.tsx';
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import { SlimProgressBar } from '../../../orvy_design/progress/slim_progress_bar.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import { homeResolvingItemProvider } from '../../titles/resolving_title.ts';
import type { HomeActions } from '../actions/use_home_actions.ts';
import {
  continueCardSubtitle,
  continueMetaLine,
  continueProgressFraction,
} from '../continue_texts.ts';
import type { ContinueWatchingEntry } from '../data/home_lists.ts';
import { otherDeviceResumeHintProvider } from '../data/other_device_hint.ts';
import styles from './home_row_item.module.css';
import type { FocusedTitle } from './use_focused_title.ts';

const RADIUS = 12;
const FADE_IN_MS = 120;

interface HomeRowItemProps {
  readonly entry: ContinueWatchingEntry;
  readonly actions: HomeActions;
  readonly focusedTitle: FocusedTitle;
  /**
   * Set, even to 0, it makes the card an entry point for the focus; left out, the card isn't one.
   */
  readonly priority?: number | undefined;
}

/** Something to go on with. A long press tells more of it. */
export const HomeRowItem = memo(function HomeRowItem(props: HomeRowItemProps) {
  const { entry, actions, focusedTitle, priority } = props;
  const { contentId, shown } = entry;
  const texts = useTexts();
  const isBusy = useProvider(homeResolvingItemProvider, (key) => key === contentId);
  // The provider holds one hint at a time, so a card takes it only when the content matches and
  // gets undefined otherwise.
  const hint = useProvider(otherDeviceResumeHintProvider, (known) =>
    known?.entry.contentId === contentId ? known : undefined,
  );
  const caption = continueCardSubtitle(texts, entry);
  // Undefined means no bar, whereas a progress of 0 still draws one, hence the comparison below
  // instead of a plain truth test.
  const progress = continueProgressFraction(entry);
  // The backdrop comes first, the poster stands in where there is none, and without either the
  // fallback is drawn.
  const pictureUrl = shown.backdrop ?? shown.poster;
  // Unlike the title cards, this one only colours the page and warms nothing up. Both addresses
  // are handed over, whichever is on show, and losing the focus changes nothing.
  const showFocused = (hasFocus: boolean) => {
    if (hasFocus) focusedTitle.color({ backdropUrl: shown.backdrop, posterUrl: shown.poster });
  };
  return (
    <div className={styles.card}>
      <div className={styles.frame}>
        <TvFocusable
          region="tv-page"
          label={`continue-card:${contentId}`}
          spokenName={[shown.title, caption].filter(Boolean).join(', ')}
          borderRadius={RADIUS}
          tint={false}
          isEntryPoint={priority !== undefined}
          priority={priority}
          onSelect={() => actions.resume(entry)}
          onLongPress={() => actions.openEntry(entry)}
          onFocusChange={showFocused}
        >
          <div className={styles.picture}>
            {pictureUrl ? (
              <NetworkArtwork
                url={pictureUrl}
                fadeInMs={FADE_IN_MS}
                placeholder={<ArtworkFallback />}
              />
            ) : (
              <ArtworkFallback />
            )}
            <div className={styles.foot} data-captioned={caption !== ''}>
              {caption && <p className={styles.caption}>{caption}</p>}
              {progress !== undefined && <SlimProgressBar value={progress} />}
            </div>
            {isBusy && (
              <div className={styles.busy}>
                <BrandLoader tone="mono" size="md" />
              </div>
            )}
          </div>
        </TvFocusable>
      </div>
      <p className={styles.title}>{shown.title}</p>
      <p className={styles.meta}>{continueMetaLine(texts, hint, entry)}</p>
    </div>
  );
});
