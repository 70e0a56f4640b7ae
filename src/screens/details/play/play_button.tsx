/*
 * Draws the main button of a details page for each surface and lets its width grow smoothly when
 * its content changes. PlayButton picks the shell, a TvFocusable on TV and a native button
 * elsewhere, and both hold the same Face. Face shows the loader, icon, label and progress, and
 * gives useGrowth a text key of what can change its width. A missing onPressed makes the button
 * inert without taking it out of the focus order.
 */
import { type RefObject, useLayoutEffect, useRef } from 'react';
import type { AppSurface } from '../../../core/environment/app_surface.ts';
import { FocusOutline } from '../../../orvy_design/focus/focus_outline.tsx';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { motionAwareDuration } from '../../../orvy_design/motion/motion_aware_duration.ts';
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import { radii } from '../../../orvy_design/theme/app_theme.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import styles from './play_button.module.css';

const GROWTH_MS = 220;
const FOCUS_ID = 'detail:play';

export interface PlayButtonFace {
  readonly label: string;
  readonly icon?: string;
  readonly isBusy?: boolean;
  /** How much was watched, from 0 to 1. */
  readonly progress?: number | undefined;
  /** The button is disabled without it, but keeps the focus. */
  readonly onPressed?: (() => void) | undefined;
}

interface PlayButtonProps extends PlayButtonFace {
  readonly surface: AppSurface;
}

export function PlayButton({ surface, ...face }: PlayButtonProps) {
  const { onPressed } = face;
  const isPhone = surface === 'mobile';
  // TV focus is handled by TvFocusable, so no native button is rendered there. Both shells use the
  // same focus id.
  if (surface === 'tv') {
    return (
      <TvFocusable
        region="tv-page"
        label={FOCUS_ID}
        borderRadius={radii.pill}
        autofocus
        isEntryPoint
        priority={100}
        onSelect={onPressed}
      >
        <Face {...face} />
      </TvFocusable>
    );
  }
  const button = (
    <button
      type="button"
      className={styles.button}
      data-focus-id={FOCUS_ID}
      // A button that is disabled for real would lose the focus.
      aria-disabled={!onPressed}
      autoFocus={!isPhone}
      onClick={onPressed}
    >
      <Face {...face} />
    </button>
  );
  // The outline has to follow the corners of the button: the input radius on phones, the pill
  // radius elsewhere.
  return <FocusOutline cornerRadius={isPhone ? radii.input : radii.pill}>{button}</FocusOutline>;
}

function Face({ label, icon, isBusy = false, progress, onPressed }: PlayButtonFace) {
  const element = useRef<HTMLSpanElement>(null);
  // A busy or disabled button shows no icon. The result is either falsy or the image itself, which
  // makes it usable in the key below.
  const shownIcon = !isBusy && onPressed && icon;
  // Whatever changes the width has to be in this key, or the change is neither animated nor
  // remembered. Progress isn't part of it, so a change of progress alone measures nothing.
  useGrowth(element, `${label}|${isBusy}|${shownIcon}`);
  return (
    <span ref={element} className={styles.face} data-enabled={Boolean(onPressed)}>
      {isBusy && <BrandLoader tone="mono" size="sm" />}
      {shownIcon && <Icon image={shownIcon} className={styles.icon} />}
      <span className={styles.label}>{label}</span>
      {progress !== undefined && (
        <span className={styles.track}>
          <span className={styles.watched} style={{ width: `${progress * 100}%` }} />
        </span>
      )}
    </span>
  );
}

/** A longer text makes the button wider, not jump. */
function useGrowth(element: RefObject<HTMLElement | null>, content: string): void {
  const lastWidth = useRef<number>(undefined);
  // A layout effect runs before the browser paints, so the new width isn't seen before the
  // animation starts from the old one. Going from 120 to 180 pixels animates between these two;
  // the first run has no earlier width and just stores it.
  useLayoutEffect(() => {
    const from = lastWidth.current;
    const width = element.current!.offsetWidth;
    if (from !== undefined && from !== width) {
      element.current!.animate([{ width: `${from}px` }, { width: `${width}px` }], {
        duration: motionAwareDuration(GROWTH_MS),
        easing: 'cubic-bezier(0.215, 0.61, 0.355, 1)',
      });
    }
    lastWidth.current = width;
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- only new content changes the width, and to measure it lays out the page
  }, [element, content]);
}
