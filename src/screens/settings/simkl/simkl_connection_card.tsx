/*
 * Draws the card for the Simkl link and picks its content from the kind of the connection state.
 * The rows do not change that state themselves: they call startPin, cancelPin or disconnect on the
 * notifier, and the card follows when a new state comes down as a prop. Starting a PIN is shared
 * by connecting, reconnecting and trying again. On a TV, the views with rows of their own choose
 * which row takes the focus first.
 */
import cancel from '@material-symbols/svg-400/rounded/close.svg';
import link from '@material-symbols/svg-400/rounded/link.svg';
import unlink from '@material-symbols/svg-400/rounded/link_off.svg';
import retry from '@material-symbols/svg-400/rounded/refresh.svg';
import warning from '@material-symbols/svg-400/rounded/warning-fill.svg';
import type { SimklConnection } from '../../../account/simkl/simkl_connection.ts';
import { simklConnectionProvider } from '../../../account/simkl/simkl_connection_notifier.ts';
import type {
  FailedSimklState,
  SimklConnectionState,
} from '../../../account/simkl/simkl_connection_state.ts';
import { describeErrorMessage } from '../../../core/errors/describe_error.ts';
import { isSignedInProvider } from '../../../core/session/is_signed_in.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ActionRow } from '../../../orvy_design/rows/action_row.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import { SimklPinPanel } from './simkl_pin_panel.tsx';
import styles from './simkl_settings.module.css';
import { SimklStatusLine } from './simkl_status_line.tsx';
import type { Attempt } from './use_attempt.ts';

interface SimklConnectionCardProps {
  readonly state: SimklConnectionState;
  /**
   * Runs the disconnect for the card; the other kinds of content do not receive it.
   */
  readonly attempt: Attempt;
}

/** Makes the link, tells how it stands, and ends it. */
export function SimklConnectionCard(props: SimklConnectionCardProps) {
  return (
    <SectionCard>
      <CardContent {...props} />
    </SectionCard>
  );
}

function CardContent({ state, attempt }: SimklConnectionCardProps) {
  const { simkl: texts } = useTexts();
  // Each case returns, and the test on kind narrows the state, so the PIN panel can take the whole
  // state as its pin and the connected rows can read the connection. The kinds error and failed
  // share one view, which tells them apart only in its message.
  switch (state.kind) {
    case 'notConnected':
      return <ConnectRow />;
    case 'connecting':
      return <SimklStatusLine tone="busy" title={texts.connecting} />;
    case 'pinPending':
      return <SimklPinPanel pin={state} />;
    case 'connected':
      return <ConnectedRows connection={state.connection} attempt={attempt} />;
    case 'error':
    case 'failed':
      return <FailureRows state={state} />;
  }
}

function ConnectRow() {
  const { simkl: texts } = useTexts();
  const isTv = useIsTvLayout();
  const router = useRouter();
  const startPin = useStartPin();
  // The link needs an account. Signed out, the same row stays in place but explains this in its
  // subtitle and leads to the account page instead of starting a PIN.
  const isSignedIn = useProvider(isSignedInProvider);
  return (
    <ActionRow
      label="simkl:connect"
      autofocus={isTv}
      icon={link}
      title={texts.connect}
      subtitle={isSignedIn ? texts.connectDetail : texts.accountNeeded}
      onTap={isSignedIn ? startPin : () => void router.push('/settings/account')}
    />
  );
}

function ConnectedRows(props: { connection: SimklConnection; attempt: Attempt }) {
  const { connection, attempt } = props;
  // The two flags are independent. With needsReauth the warning replaces the good status, even for
  // a legacy link; with isLegacy alone the status stays good but a reconnect row is offered with
  // its reason. With neither there is just the status and the row to disconnect.
  const { needsReauth, isLegacy, userName } = connection;
  const { simkl: texts } = useTexts();
  const isTv = useIsTvLayout();
  const providers = useProviders();
  const startPin = useStartPin();
  // Kept as a function and not called here, so that attempt decides when it runs and receives its
  // outcome.
  const disconnect = () => providers.read(simklConnectionProvider.notifier).disconnect();
  // The reconnect row takes the TV focus only when reconnecting is needed. Otherwise that focus is
  // left to the first switch of the features card, whose condition is the opposite one; change
  // both together, or two rows will ask for it.
  return (
    <>
      {needsReauth ? (
        <SimklStatusLine
          tone="warning"
          title={texts.reconnectionNeeded}
          subtitle={texts.reconnectionNeededDetail}
        />
      ) : (
        <SimklStatusLine
          tone="good"
          title={isLegacy ? texts.connectedLegacy : texts.connected}
          subtitle={userName}
        />
      )}
      {(needsReauth || isLegacy) && (
        <ActionRow
          label="simkl:reconnect"
          // Further down the warning would be out of sight.
          autofocus={isTv && needsReauth}
          icon={retry}
          title={texts.reconnect}
          subtitle={needsReauth ? undefined : texts.reconnectLegacyDetail}
          onTap={startPin}
        />
      )}
      <div className={styles.divider} />
      <ActionRow
        label="simkl:disconnect"
        icon={unlink}
        title={texts.disconnect}
        isDestructive
        onTap={() => void attempt(disconnect)}
      />
    </>
  );
}

function FailureRows({ state }: { state: FailedSimklState }) {
  const texts = useTexts();
  const isTv = useIsTvLayout();
  const providers = useProviders();
  const startPin = useStartPin();
  // The state from before the failure tells whether a link was already there. If so, a cancel row
  // is added and the retry row gets a divider above it; on a first attempt retry is the sole row.
  const isReconnection = state.savedState.kind === 'connected';
  // A failed state has a fixed text, that the code was not accepted, while an error state carries
  // an error that is put into words by describeErrorMessage.
  return (
    <>
      <div className={styles.failure}>
        <OrvyStatePanel
          tone="error"
          density="banner"
          icon={warning}
          title={texts.simkl.connectionError}
          message={
            state.kind === 'failed'
              ? texts.simkl.codeNotAccepted
              : describeErrorMessage(texts, state.error)
          }
        />
      </div>
      <div className={styles.divider} />
      <ActionRow
        label="simkl:retry"
        autofocus={isTv}
        icon={retry}
        title={texts.common.retry}
        hasDivider={isReconnection}
        onTap={startPin}
      />
      {isReconnection && (
        <ActionRow
          label="simkl:cancel"
          icon={cancel}
          title={texts.common.cancel}
          onTap={() => providers.read(simklConnectionProvider.notifier).cancelPin()}
        />
      )}
    </>
  );
}

/**
 * Gives back a handler that looks up the notifier when pressed, so the rows using it do not
 * subscribe to the connection. The void drops the result: rows pass this straight to onTap, and
 * the outcome is seen through the state.
 */
function useStartPin(): () => void {
  const providers = useProviders();
  return () => void providers.read(simklConnectionProvider.notifier).startPin();
}
