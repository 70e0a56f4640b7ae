/*
 * Catches errors thrown while a page is rendered and shows a notice with a retry button in its
 * place. As with React's error boundaries in general, errors from event handlers or promises don't
 * arrive here.
 */
import report from '@material-symbols/svg-400/rounded/report-fill.svg';
import { Component, type ReactNode } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { PageNotice } from './page_notice.tsx';

interface PageGuardProps {
  readonly children: ReactNode;
}

interface PageGuardState {
  readonly hasFailed: boolean;
}

/** A page that fails while it is drawn takes nothing else with it. React's root reports the error. */
export class PageGuard extends Component<PageGuardProps, PageGuardState> {
  override state: PageGuardState = { hasFailed: false };

  /**
   * React calls this when something below throws, and renders again with the state it returns.
   */
  static getDerivedStateFromError(): PageGuardState {
    return { hasFailed: true };
  }

  override render(): ReactNode {
    if (!this.state.hasFailed) return this.props.children;
    // Retrying clears the flag, which mounts the children anew; if they throw again, the notice
    // comes back.
    return <PageFailure onRetry={() => this.setState({ hasFailed: false })} />;
  }
}

function PageFailure({ onRetry }: { onRetry: () => void }) {
  const { common, errors, pages } = useTexts();
  return (
    <PageNotice
      tone="error"
      icon={report}
      title={pages.failed}
      message={errors.somethingWentWrong}
      primaryAction={{ label: common.retry, focusId: 'page:retry', onPressed: onRetry }}
    />
  );
}
