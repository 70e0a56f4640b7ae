/*
 * Offers other streams for what plays now and turns the chosen one into a playback request that
 * goes on at the same place. On a tv the list is a dialog, elsewhere a draggable sheet; both wrap
 * the same rows and answer through the same close callback. The chosen candidate supplies the
 * stream, while what was playing supplies the context and the position.
 */
import { SourceCandidateTile } from '../../catalog/candidates/source_candidate_tile.tsx';
import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import { PlaybackRequest, type PlayedTitle } from '../../catalog/playback/playback_request.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { useGrowingCount } from '../../orvy_design/cards/use_growing_count.ts';
import { FilledButton } from '../../orvy_design/controls/button.tsx';
import { DialogButtons } from '../../orvy_design/dialogs/alert_dialog.tsx';
import { showDialog } from '../../orvy_design/dialogs/show_dialog.tsx';
import { SheetHeader, showDraggableSheet } from '../../orvy_design/panels/draggable_sheet.tsx';
import type { Layers } from '../../platform/navigator/router.ts';
import styles from './try_another_source.module.css';

const SHEET_HEIGHTS = { initial: 0.5, min: 0.3, max: 0.92 };

/** What plays now, and how far it has come. */
type PlayedPart = PlayedTitle & { readonly position: number };

/** Lets the viewer choose another stream of the same title; none when the list is closed without. */
export async function showTryAnotherSource(
  layers: Layers,
  surface: AppSurface,
  candidates: readonly StreamCandidate[],
  played: PlayedPart,
  signal?: AbortSignal,
): Promise<PlaybackRequest | undefined> {
  // One builder fits both ways of showing the list, since each hands it a close that takes a
  // candidate or nothing.
  const build = (close: (chosen?: StreamCandidate) => void) => {
    // An abort closes the list without a candidate, so the caller gets undefined, just as when the
    // viewer cancels.
    signal?.addEventListener('abort', () => close());
    const List = surface === 'tv' ? SourceDialog : SourceSheet;
    return <List candidates={candidates} close={close} />;
  };
  const chosen =
    surface === 'tv'
      ? await showDialog(layers, build)
      : await showDraggableSheet(layers, SHEET_HEIGHTS, build);
  // No choice passes through as undefined. The mark is set only here, so a request built directly
  // by the function below doesn't carry it from there.
  return chosen && { ...requestFromChosenCandidate(chosen, played), isChosen: true };
}

/** The same title from another stream, at the same place. Its episodes belong to the same series. */
export function requestFromChosenCandidate(
  candidate: StreamCandidate,
  { position, ...title }: PlayedPart,
): PlaybackRequest {
  // The order of the spreads matters: the context of the played title is laid over the new request
  // first, then the candidate's own title is put back and the language hint cleared. A film at
  // 754,000 ms resumes at 754,000, while a live stream gets no position.
  const request = PlaybackRequest.fromCandidate(candidate);
  return {
    ...PlaybackRequest.withContext(request, { ...title, candidateId: candidate.id }),
    title: request.title,
    languageHint: undefined,
    resumePosition: request.isLive ? undefined : position,
  };
}

/**
 * Calling close without a candidate means that nothing was chosen.
 */
interface SourceListProps {
  readonly candidates: readonly StreamCandidate[];
  readonly close: (chosen?: StreamCandidate) => void;
}

/**
 * The dialog has no header with a close control as the sheet does, so it brings its own cancel
 * button.
 */
function SourceDialog({ candidates, close }: SourceListProps) {
  const { playerControls, common } = useTexts();
  const title = playerControls.anotherSource;
  return (
    <section role="dialog" aria-modal aria-label={title} className={styles.dialog}>
      <h2 className={styles.title}>{title}</h2>
      <div className={styles.scroller}>
        <SourceRows candidates={candidates} close={close} />
      </div>
      <DialogButtons>
        <FilledButton onPressed={() => close()}>{common.cancel}</FilledButton>
      </DialogButtons>
    </section>
  );
}

function SourceSheet({ candidates, close }: SourceListProps) {
  return (
    <>
      <SheetHeader title={useTexts().playerControls.anotherSource} onClose={() => close()} />
      <div className={styles.sheetList}>
        <SourceRows candidates={candidates} close={close} />
      </div>
    </>
  );
}

function SourceRows({ candidates, close }: SourceListProps) {
  // Only the first part of the list is drawn. An empty last item carries the hook's ref and exists
  // only while candidates are left over: with 50 candidates and a count of 20 there are 20 tiles
  // and that item. Once all are drawn it goes.
  const { count, end } = useGrowingCount(candidates.length, 'vertical');
  return (
    <ul className={styles.rows}>
      {candidates.slice(0, count).map((candidate, index) => (
        <li key={candidate.id}>
          <SourceCandidateTile
            candidate={candidate}
            autofocus={index === 0}
            onTap={() => close(candidate)}
          />
        </li>
      ))}
      {count < candidates.length && <li ref={end} />}
    </ul>
  );
}
