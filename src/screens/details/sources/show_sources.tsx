/*
 * Opens the choice of streams as a draggable sheet on a phone or as a fading dialog on a desktop.
 * Both show the same section and differ in the frame they pass to it, which puts the title and the
 * content into a sheet or a card. A choice, or a wish to go to another page, first closes the
 * layer and is then passed on to the caller or the router.
 */
import closeIcon from '@material-symbols/svg-400/rounded/close.svg';
import { useTransform } from 'motion/react';
import type { ReactNode } from 'react';
import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import type { TitleStreamCandidates } from '../../../catalog/discovery/title_stream_candidates.ts';
import type { ChosenStream } from '../../../catalog/ranking/chosen_stream.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { IconButton } from '../../../orvy_design/controls/icon_button.tsx';
import { motionAwareDuration } from '../../../orvy_design/motion/motion_aware_duration.ts';
import { SheetHeader, showDraggableSheet } from '../../../orvy_design/panels/draggable_sheet.tsx';
import { AnimatedBox } from '../../../platform/animation/animated_box.tsx';
import { cubic, curves } from '../../../platform/animation/curves.ts';
import { useCurved } from '../../../platform/animation/use_animation.ts';
import type { TransitionProps } from '../../../platform/navigator/page.ts';
import type { Router } from '../../../platform/navigator/router.ts';
import type { AsyncProvider } from '../../../platform/providers/providers.ts';
import styles from './sources.module.css';
import { StreamCandidatesSheet } from './stream_candidates_sheet.tsx';

/**
 * The length before motionAwareDuration has had its say, in milliseconds.
 */
const DIALOG_MS = 260;

export interface SourcesRequest {
  readonly candidates: AsyncProvider<TitleStreamCandidates>;
  readonly chosen: AsyncProvider<ChosenStream>;
  /** Shown above the streams. */
  readonly header?: ReactNode;
  readonly onSelect: (candidate: StreamCandidate) => Promise<void>;
}

/** Lets people choose a stream on a phone. */
export async function showSourcesSheet(router: Router, request: SourcesRequest): Promise<void> {
  // With a header above the streams the sheet starts taller, at 0.78 instead of 0.6, so that it
  // doesn't take its room from them. Both values have to lie between the min and max given below.
  const initial = request.header === undefined ? 0.6 : 0.78;
  await showDraggableSheet(router, { initial, min: 0.3, max: 0.92 }, (close) => (
    <WhereToWatchSection
      {...request}
      close={() => close()}
      router={router}
      frame={(title, content) => (
        <>
          <SheetHeader title={title} onClose={() => close()} />
          <div className={styles.sheetBody}>{content}</div>
        </>
      )}
    />
  ));
}

/** The same on a desktop. */
export async function showSourcesDialog(router: Router, request: SourcesRequest): Promise<void> {
  // Put together at each opening and not once on load, so that the duration is asked for anew each
  // time.
  const kind = {
    name: 'sources',
    durationMs: motionAwareDuration(DIALOG_MS),
    transition: FadeAndGrow,
  };
  await router.showLayer(
    (close) => (
      <WhereToWatchSection
        {...request}
        close={() => close()}
        router={router}
        frame={(title, content) => (
          <DialogCard title={title} onClose={() => close()}>
            {content}
          </DialogCard>
        )}
      />
    ),
    { kind, barrierColor: '#00000099' },
  );
}

interface WhereToWatchSectionProps extends SourcesRequest {
  readonly router: Router;
  readonly close: () => void;
  /**
   * Called while the section renders, with the translated title and the finished content. This is
   * what lets the sheet and the dialog share everything else.
   */
  readonly frame: (title: string, content: ReactNode) => ReactNode;
}

/** Whatever is opened from here would lie beneath it: it closes first. */
function WhereToWatchSection(props: WhereToWatchSectionProps) {
  const { router, close, frame, candidates, chosen, header, onSelect } = props;
  const texts = useTexts();
  return frame(
    texts.candidates.whereToWatch,
    <>
      {header}
      <StreamCandidatesSheet
        candidates={candidates}
        chosen={chosen}
        onSelect={(candidate) => {
          close();
          // Not awaited: the layer is already closing, and nothing here depends on the outcome.
          // Whatever goes wrong in onSelect is its own to handle.
          void onSelect(candidate);
        }}
        onLeave={(location) => {
          close();
          void router.push(location);
        }}
      />
    </>,
  );
}

interface DialogCardProps {
  readonly title: string;
  readonly onClose: () => void;
  readonly children: ReactNode;
}

/**
 * The title serves twice, as the visible heading and as the name that assistive technology reads
 * out for the dialog.
 */
function DialogCard({ title, onClose, children }: DialogCardProps) {
  const { common } = useTexts();
  return (
    <section role="dialog" aria-modal aria-label={title} className={styles.card}>
      <header className={styles.cardHeader}>
        <h2 className={styles.cardTitle}>{title}</h2>
        <IconButton icon={closeIcon} iconSize={20} label={common.close} onPressed={onClose} />
      </header>
      <div className={styles.cardBody}>{children}</div>
    </section>
  );
}

/**
 * Built once on load, so every render hands the same curve functions to useCurved.
 */
const emphasised = cubic(...curves.emphasised);
const exit = cubic(...curves.exit);

function FadeAndGrow({ animation, children }: TransitionProps) {
  const opacity = useCurved(animation, emphasised, exit);
  // Taken from the curved opacity and not from the raw animation, so that both keep in step: at an
  // opacity of 0.5 the card stands at a scale of 0.98.
  const scale = useTransform(opacity, [0, 1], [0.96, 1]);
  return <AnimatedBox style={{ opacity, scale }}>{children}</AnimatedBox>;
}
