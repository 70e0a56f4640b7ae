/*
 * Shows a dialog over the whole screen with a title's art, its texts and whatever choice the
 * caller passes as children. The router holds the layer and provides the close function, which
 * goes through build to the children, so that a pick there can end the dialog and settle the
 * promise. The fade follows the animation that the router hands to the transition and keeps no
 * time of its own.
 */
import type { ReactNode } from 'react';
import { NetworkArtwork } from '../../../orvy_design/artwork/network_artwork.tsx';
import { adaptDialogForSurface } from '../../../orvy_design/dialogs/show_dialog.tsx';
import { motionAwareDuration } from '../../../orvy_design/motion/motion_aware_duration.ts';
import { AnimatedBox } from '../../../platform/animation/animated_box.tsx';
import { cubic, curves } from '../../../platform/animation/curves.ts';
import { useCurved } from '../../../platform/animation/use_animation.ts';
import type { TransitionProps } from '../../../platform/navigator/page.ts';
import type { Router } from '../../../platform/navigator/router.ts';
import styles from './tv_choice_page.module.css';

const FADE_MS = 220;
/**
 * Made once for the module, so that a render of the fade does not build the curve anew.
 */
const easeOut = cubic(...curves.easeOut);

interface TvChoicePageProps {
  /**
   * Undefined leaves out the picture, while the element that holds it stays in the page.
   */
  readonly artUrl: string | undefined;
  readonly title: string;
  readonly subtitle: string | undefined;
  /** What there is to choose. */
  readonly hint?: string;
  readonly children: ReactNode;
}

/** Fills the screen with a choice. Ends when it is closed, with a value or with none. */
export function showTvChoicePage<T = void>(
  router: Router,
  build: (close: (value?: T) => void) => TvChoicePageProps,
): Promise<T | undefined> {
  // The page is built inside the callback because close does not exist before the router opens the
  // layer.
  return router.showLayer<T>((close) => adaptDialogForSurface(<TvChoicePage {...build(close)} />), {
    kind: { name: 'tvChoice', durationMs: motionAwareDuration(FADE_MS), transition: FadeIn },
    barrierColor: '#00000066',
    placeItems: 'stretch',
  });
}

/**
 * The title is also the dialog's accessible name. A picture that fails to load leaves nothing in
 * its place, since the texts already say which title this is.
 */
function TvChoicePage({ artUrl, title, subtitle, hint, children }: TvChoicePageProps) {
  return (
    <section role="dialog" aria-modal aria-label={title} className={styles.page}>
      <div className={styles.art}>
        {artUrl && <NetworkArtwork url={artUrl} fadeInMs={120} errorView={null} />}
      </div>
      <div className={styles.columns}>
        <div className={styles.texts}>
          <h2 className={styles.title}>{title}</h2>
          {subtitle && <p className={styles.subtitle}>{subtitle}</p>}
          {hint && <p className={styles.hint}>{hint}</p>}
        </div>
        <div className={styles.choice}>{children}</div>
      </div>
    </section>
  );
}

function FadeIn({ animation, children }: TransitionProps) {
  return (
    <AnimatedBox className={styles.fading} style={{ opacity: useCurved(animation, easeOut) }}>
      {children}
    </AnimatedBox>
  );
}
