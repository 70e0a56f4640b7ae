/*
 * Draws a card for something half watched, with a picture, a disc and a progress bar, and next to
 * it a small button for more information. Each of the two owns a focus node with the same tag
 * index, and the last argument of the node tells them apart. A press on the card leads to `onOpen`
 * or `onLongPress`, one on the button to `onInfo`. The card's focus state flows down from the
 * press surface to the frame around the picture.
 */
import info from '@material-symbols/svg-400/rounded/info.svg';
import play from '@material-symbols/svg-400/rounded/play_arrow-fill.svg';
import { useState } from 'react';
import { TaggedFocusNode } from '../../tv_focus/rows/paired_row_focus_traversal_policy.ts';
import { ArtworkFallback } from '../artwork/artwork_fallback.tsx';
import { NetworkArtwork } from '../artwork/network_artwork.tsx';
import { PressScaleSurface } from '../controls/press_scale_surface.tsx';
import { Tooltip } from '../controls/tooltip.tsx';
import { FocusHighlightFrame } from '../focus/focus_highlight_frame.tsx';
import { FocusOutline } from '../focus/focus_outline.tsx';
import { Icon } from '../icons/icon.tsx';
import { BrandLoader } from '../progress/brand_loader.tsx';
import { SlimProgressBar } from '../progress/slim_progress_bar.tsx';
import { SkeletonBox } from '../skeleton/skeleton_box.tsx';
import styles from './rail_item_slot.module.css';

/**
 * Shared by the focus frame and the skeleton inside it, so that their corners coincide.
 */
const RADIUS = 14;
const FADE_IN_MS = 120;

/** What a phone shows of something to go on with. */
export interface ContinueCardModel {
  /**
   * Not read by the slot; whoever lists the entries can tell them apart by it.
   */
  readonly id: string;
  readonly title: string;
  /** From 0 to 1. */
  readonly progress: number;
  readonly imageUrl?: string | undefined;
  readonly subtitle?: string | undefined;
  /**
   * Puts a loader on the disc in place of the play arrow. It does not block a press: `onOpen` is
   * still called.
   */
  readonly isBusy: boolean;
}

interface RailItemSlotProps {
  readonly index: number;
  readonly entry: ContinueCardModel;
  readonly width: number;
  readonly onOpen: () => void;
  readonly onLongPress: () => void;
  readonly infoLabel: string;
  readonly onInfo: () => void;
}

/**
 * One place in the rail. Its width comes from outside and its callbacks take no arguments, so the
 * parent has to bind them to the entry.
 */
export function RailItemSlot(props: RailItemSlotProps) {
  const { index, entry, width, onOpen, onLongPress, infoLabel, onInfo } = props;
  // Made once, by the initializer of the state, so that the node outlives each new drawing. It
  // keeps the index of the first one: a slot that moves to another index needs a new `key` to get
  // a fitting node.
  const [node] = useState(() => new TaggedFocusNode('continue-card', index, false));
  return (
    <div className={styles.slot} style={{ width }}>
      <PressScaleSurface
        onTap={onOpen}
        onLongPress={onLongPress}
        isFocusable
        focusNode={node}
        label={entry.title}
        hasHaptics
      >
        {(isFocused) => (
          <>
            <FocusHighlightFrame isHighlighted={isFocused} cornerRadius={RADIUS}>
              <Picture {...entry} />
            </FocusHighlightFrame>
            <p className={styles.title}>{entry.title}</p>
            {entry.subtitle && <p className={styles.subtitle}>{entry.subtitle}</p>}
          </>
        )}
      </PressScaleSurface>
      <ContinueCardInfoButton index={index} label={infoLabel} onTap={onInfo} />
    </div>
  );
}

/**
 * Takes the whole entry but draws only these three fields. A missing or empty `imageUrl` leads
 * straight to the fallback, without a request. The progress goes on to the bar as it is,
 * unclamped.
 */
function Picture({ imageUrl, isBusy, progress }: ContinueCardModel) {
  return (
    <div className={styles.picture}>
      {imageUrl ? (
        <NetworkArtwork
          url={imageUrl}
          fadeInMs={FADE_IN_MS}
          placeholder={<SkeletonBox cornerRadius={RADIUS} />}
        />
      ) : (
        <ArtworkFallback />
      )}
      <span className={styles.disc}>
        {isBusy ? <BrandLoader size="md" /> : <Icon image={play} size={22} />}
      </span>
      <div className={styles.progress}>
        <SlimProgressBar value={progress} />
      </div>
    </div>
  );
}

interface ContinueCardInfoButtonProps {
  readonly index: number;
  readonly label: string;
  readonly onTap: () => void;
}

/** Leads to the title's page from a card that plays. It lies beside the card, which a press would shrink. */
function ContinueCardInfoButton({ index, label, onTap }: ContinueCardInfoButtonProps) {
  // Lives as long as the button, like the node of the card. It knows its element only through the
  // `ref` below, so the two must stay together.
  const [node] = useState(() => new TaggedFocusNode('continue-card-info', index, true));
  return (
    <div className={styles.info}>
      <Tooltip text={label}>
        <FocusOutline cornerRadius={13}>
          <button
            ref={node.attach}
            type="button"
            className={styles.infoButton}
            aria-label={label}
            onClick={onTap}
          >
            <Icon image={info} size={15} />
          </button>
        </FocusOutline>
      </Tooltip>
    </div>
  );
}
