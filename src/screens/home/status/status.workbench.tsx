/*
 * Lays out the foot of the TV rail by itself, once with a single source issue and once with two,
 * while the session is offline. The workbench hands in a host; each sample then builds its own
 * provider container in which host, session and issues are fixed values, and the status component
 * reads from that. Three widths stand side by side, since the texts depend on how far the rail is
 * open.
 */
import { useState, type CSSProperties } from 'react';
import { hostProvider } from '../../../core/environment/host_provider.ts';
import { signedInSessionProvider } from '../../../core/session/account_session.ts';
import { sessionOf } from '../../../core/session/testing/session_of.ts';
import type { Host } from '../../../platform/host/host.ts';
import {
  AsyncValue,
  overrideValue,
  ProviderContainer,
} from '../../../platform/providers/providers.ts';
import { ProviderScope } from '../../../platform/providers/react.tsx';
import { unseenSourceIssuesProvider } from '../../../sources/problems/unseen_source_issues.ts';
import type { SourceRecord } from '../../../sources/records/source_record.ts';
import { sourceOf } from '../../../sources/testing/source_of.ts';
import { InRouter } from '../../../workbench/in_router.tsx';
import { Row } from '../../../workbench/layout.tsx';
import type { WorkbenchItem } from '../../../workbench/workbench_item.ts';
import { TvRailStatus } from './tv_rail_status.tsx';

const salon = sourceOf('Salon', { indexState: 'error', lastIndexError: 'AUTH_FAILED' });

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Foot of the TV rail',
    surfaces: ['tv'],
    render: ({ host }) => (
      <Row>
        <Foot host={host} sources={[salon]} />
        <Foot host={host} sources={[salon, sourceOf('Cave', { indexState: 'empty' })]} />
      </Row>
    ),
  },
];

function Foot({ host, sources }: { host: Host; sources: readonly SourceRecord[] }) {
  // The initializer runs once per mounted sample, so a redraw keeps the container and its state. A
  // host or list of sources passed later doesn't reach it.
  const [providers] = useState(
    () =>
      new ProviderContainer({
        overrides: [
          overrideValue(hostProvider, host),
          overrideValue(
            signedInSessionProvider,
            AsyncValue.data(sessionOf('anna', { offline: true })),
          ),
          overrideValue(unseenSourceIssuesProvider, sources),
        ],
      }),
  );
  // Expansions of 0, 0.5 and 1 give widths of 46, 116.5 and 187 pixels. React writes the custom
  // property without a unit, so that the styles get the bare number.
  return (
    <ProviderScope container={providers}>
      {[0, 0.5, 1].map((expansion) => (
        <div
          key={expansion}
          style={
            {
              '--rail-expansion': expansion,
              width: 46 + 141 * expansion,
              height: 200,
            } as CSSProperties
          }
        >
          <InRouter>
            <TvRailStatus />
          </InRouter>
        </div>
      ))}
    </ProviderScope>
  );
}
