/*
 * Tells how adding a source ended, and offers what makes sense next. The outcome drives
 * everything: ACTIONS picks the buttons and their order, contentOf picks words, icon and tone, and
 * a success also gets its counts above the panel. The panel decides nothing about navigation and
 * hands each press to a callback of its caller.
 */
import check from '@material-symbols/svg-400/rounded/check_circle-fill.svg';
import edit from '@material-symbols/svg-400/rounded/edit.svg';
import error from '@material-symbols/svg-400/rounded/error-fill.svg';
import hourglass from '@material-symbols/svg-400/rounded/hourglass_top-fill.svg';
import inbox from '@material-symbols/svg-400/rounded/inbox-fill.svg';
import refresh from '@material-symbols/svg-400/rounded/refresh-fill.svg';
import { describeSourceErrorCode } from '../../../core/errors/describe_source_error_code.ts';
import { sourceErrorMessageOrDefault } from '../../../core/errors/source_error_message.ts';
import type { OrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import {
  OrvyStatePanel,
  type OrvyStatePanelProps,
} from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { SourceCounts } from '../source_counts.tsx';
import type { SourceAddResult } from './follow_addition.ts';

interface AddResultPanelProps {
  readonly result: SourceAddResult;
  readonly onContinue: () => void;
  readonly onEdit: () => void;
  readonly onRetry: () => void;
  readonly onOpenSource: () => void;
  readonly onTryAnother: () => void;
  readonly onOpenSources: () => void;
}

/**
 * Names shared by ACTIONS and the actions object in the panel. A name without an entry there would
 * fail to compile.
 */
type ActionName = 'continue' | 'edit' | 'retry' | 'openSource' | 'tryAnother' | 'openSources';

/** The first is the main one. */
const ACTIONS: Readonly<Record<SourceAddResult['outcome'], readonly ActionName[]>> = {
  success: ['continue', 'openSource', 'openSources'],
  empty: ['tryAnother', 'openSource', 'openSources'],
  error: ['retry', 'openSource', 'continue'],
  timeout: ['continue', 'openSources'],
  // Mostly a typing error.
  validationFailed: ['edit', 'retry', 'openSource', 'tryAnother'],
};

/**
 * The rest of the props, which are all callbacks, is gathered in on.
 */
export function AddResultPanel({ result, ...on }: AddResultPanelProps) {
  const texts = useTexts();
  const { sourcePages: words, common } = texts;
  // Holds each possible button, whatever the outcome. Which of them are shown, and in what order,
  // is up to ACTIONS.
  const actions = {
    continue: { label: words.continue, onPressed: on.onContinue },
    edit: { label: words.edit, icon: edit, onPressed: on.onEdit },
    retry: { label: common.retry, icon: refresh, onPressed: on.onRetry },
    openSource: { label: words.openSource, onPressed: on.onOpenSource },
    tryAnother: { label: words.tryAnother, onPressed: on.onTryAnother },
    openSources: { label: words.toSources, onPressed: on.onOpenSources },
  };
  // For 'timeout' this makes 'continue' the primary action and leaves ['openSources'] as secondary
  // ones. The focusId is built from the action's name and not from its position, so it stays the
  // same where an action moves to another place.
  const [primaryAction, ...secondaryActions] = ACTIONS[result.outcome].map((name) => ({
    ...actions[name],
    focusId: `add-result:${name}`,
  }));
  return (
    <>
      {result.outcome === 'success' && (
        <SourceCounts
          channels={result.channelCount}
          films={result.movieCount}
          series={result.seriesCount}
        />
      )}
      <OrvyStatePanel
        {...contentOf(texts, result)}
        density="section"
        detailsLabel={common.details}
        primaryAction={primaryAction}
        secondaryActions={secondaryActions}
      />
    </>
  );
}

/**
 * The title is declared apart from the picked props so that it is a plain, required string for
 * each outcome.
 */
type Content = Pick<OrvyStatePanelProps, 'tone' | 'icon' | 'message' | 'hint' | 'details'> & {
  readonly title: string;
};

function contentOf(texts: OrvyL10n, result: SourceAddResult): Content {
  const { sourcePages: words } = texts;
  // There is no default on purpose of the types: as Content excludes undefined, an outcome without
  // a case fails to compile.
  switch (result.outcome) {
    case 'success':
      return {
        tone: 'neutral',
        icon: check,
        title: words.added,
        message: result.singleDevice ? words.addedSingleDevice : words.addedDetail,
      };
    // A warning and not an error: the source was read, but nothing was found in it.
    case 'empty':
      return { tone: 'warning', icon: inbox, title: words.empty, message: words.emptyDetail };
    case 'error':
      return {
        tone: 'error',
        icon: error,
        title: words.readingFailed,
        message: sourceErrorMessageOrDefault(texts, result.indexError),
      };
    // Neutral, because the wait has ended and not necessarily the reading, which may still finish
    // in the background.
    case 'timeout':
      return {
        tone: 'neutral',
        icon: hourglass,
        title: words.stillReading,
        message: words.stillReadingDetail,
      };
    case 'validationFailed': {
      // A failure may come with a detail alone, as when saving itself went wrong, so the code
      // needs a fallback before it is described.
      const { errorCode = '', errorDetail } = result;
      const { message, detail } = describeSourceErrorCode(texts, errorCode, errorDetail);
      return { tone: 'error', icon: error, title: words.notUsable, message, details: detail };
    }
  }
}
