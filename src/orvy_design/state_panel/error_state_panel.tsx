import refresh from '@material-symbols/svg-400/rounded/refresh-fill.svg';
import { describeError } from '../../core/errors/describe_error.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { OrvyStatePanel } from './orvy_state_panel.tsx';
import type { OrvyStateDensity } from './state_choices.ts';

interface ErrorStatePanelProps {
  readonly title: string;
  readonly error: unknown;
  readonly icon: string;
  /** Names the button that tries again, like "account:retry-bootstrap". */
  readonly retryKey: string;
  readonly onRetry: () => void;
  readonly density?: OrvyStateDensity;
  readonly autofocus?: boolean;
}

/** For what could not be loaded: what went wrong, in words for people, and a way to try again. */
export function ErrorStatePanel(props: ErrorStatePanelProps) {
  const { title, error, icon, retryKey, onRetry, density = 'page', autofocus } = props;
  const texts = useTexts();
  const { message, detail } = describeError(texts, error);
  return (
    <OrvyStatePanel
      tone="error"
      {...{ density, icon, title, message }}
      details={detail}
      detailsLabel={texts.common.details}
      primaryAction={{
        label: texts.common.retry,
        icon: refresh,
        focusId: retryKey,
        autofocus,
        onPressed: onRetry,
      }}
    />
  );
}
