/*
 * Lists the state panels for the workbench, one item for each way in which a panel takes its room.
 * Nearly all of them spread the same example, so what differs between two items comes from the
 * density. Panels that measure their own height are made by `filling`; the others get a layout
 * around them.
 */
import add from '@material-symbols/svg-400/rounded/add-fill.svg';
import error from '@material-symbols/svg-400/rounded/error-fill.svg';
import { OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { ErrorStatePanel } from './error_state_panel.tsx';
import { OrvyStatePanel, type OrvyStatePanelProps } from './orvy_state_panel.tsx';
import { OrvyStateTone, type OrvyStateDensity } from './state_choices.ts';

const doNothing = () => {};

/**
 * Has every optional part filled, so that each density shows what it leaves out. The second
 * secondary action lacks `onPressed` to show the disabled look.
 */
const example = {
  icon: error,
  title: 'Unable to load the catalogue',
  message: 'The server of your source did not answer. It may be busy: try again in a few minutes.',
  hint: 'Your favourites are kept.',
  details: 'ConnectionTimeout: no answer within 8000 ms\n  at https://example.com/player_api.php',
  tone: 'error',
  primaryAction: { label: 'Retry', focusId: 'example:retry', onPressed: doNothing, icon: add },
  secondaryActions: [
    { label: 'Add source', focusId: 'example:add-source', onPressed: doNothing },
    { label: 'Not now', focusId: 'example:later' },
  ],
} as const;

/**
 * `filling` is hoisted and may be called from here, but it reads `example` at once, so that
 * constant has to stay above this list.
 */
export const items: readonly WorkbenchItem[] = [
  {
    name: 'State panel, of an error',
    // The exception passes through `describeError`, so the message shown is the one people get for
    // it.
    render: () => (
      <ErrorStatePanel
        title="Account"
        icon={error}
        error={new OrvyApiException('SERVER_ERROR', 'The database is away', { status: 503 })}
        retryKey="account:retry-bootstrap"
        onRetry={doNothing}
      />
    ),
  },
  filling('page'),
  filling('compact'),
  filling('overlay'),
  {
    name: 'State panel, sliver',
    // A sliver takes the rest of a column. The bar of 120 pixels stands for the content above it
    // and leaves it a rest to fill.
    render: () => (
      <div style={{ display: 'flex', flexDirection: 'column', height: '100%', overflow: 'auto' }}>
        <div style={{ flex: 'none', height: 120, background: '#ffffff14' }} />
        <OrvyStatePanel {...example} density="sliver" />
      </div>
    ),
  },
  {
    name: 'State panel, section and banner',
    // One banner for each tone, the error one without a title, which only this density allows. The
    // last banner gets the whole example, to show it dropping the hint and the details but keeping
    // both actions.
    render: () => (
      <div
        style={{
          display: 'grid',
          gap: 12,
          alignContent: 'start',
          height: '100%',
          padding: 24,
          overflow: 'auto',
        }}
      >
        <OrvyStatePanel {...example} density="section" />
        {OrvyStateTone.values.map((tone) => (
          <OrvyStatePanel
            key={tone}
            icon={error}
            title={tone === 'error' ? undefined : 'Code'}
            message="The code has four digits."
            tone={tone}
            density="banner"
          />
        ))}
        <OrvyStatePanel {...example} density="banner" />
      </div>
    ),
  },
];

function filling(density: OrvyStateDensity): WorkbenchItem {
  // The example's title is what lets any density pass the type here; without it only a banner
  // would.
  const props: OrvyStatePanelProps = { ...example, density };
  return {
    name: `State panel, ${density}`,
    render: () => <OrvyStatePanel {...props} />,
  };
}
