/*
 * Shows the sign-in code as a QR picture and as an address with a code to type, with a status line
 * and buttons below. The state comes from deviceSignInProvider; this view holds none of its own
 * and acts on it just by asking its notifier to restart. useWords turns the phase into the status
 * line, while the code block depends on whether there is an authorization, not on the phase.
 */
import {
  type DeviceQrPhase,
  type DeviceSignInState,
  deviceSignInProvider,
} from '../../account/auth/device_sign_in.ts';
import { useHasBackend } from '../../core/backend/use_has_backend.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { FormLinks, FormStatus } from '../../orvy_design/pages/form_parts.tsx';
import { PillButton } from '../../orvy_design/pages/pill_button.tsx';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { useAuthErrorMessage } from './auth_error_message.ts';
import styles from './device_code_view.module.css';
import { QrCode } from './qr_code.tsx';

/**
 * DeviceCodeSignInPage leaves saysHow out, as its scaffold already shows the same title and
 * message.
 */
interface DeviceCodeViewProps {
  /** Whether the page around it doesn't say what to do with the code. */
  readonly saysHow?: boolean;
  readonly onUseEmail: () => void;
}

/** What a TV shows so that somebody lets it in on a phone. */
export function DeviceCodeView({ saysHow = false, onUseEmail }: DeviceCodeViewProps) {
  const { account } = useTexts();
  const providers = useProviders();
  const state = useProvider(deviceSignInProvider);
  const { phase, authorization } = state;
  const words = useWords(state);
  const hasBackend = useHasBackend();
  // These phases end an attempt: the busy sign stops, and a button for a new code takes the first
  // place from the email button. An approved code isn't over, so it stays busy without that
  // button.
  const isOver = phase === 'denied' || phase === 'expired' || phase === 'error';
  return (
    <div className={styles.view}>
      {authorization && (
        <div className={styles.code}>
          <div className={styles.qr}>
            <QrCode text={authorization.verificationUriComplete} label={account.qrCode} />
          </div>
          <div className={styles.typed}>
            {saysHow && (
              <div className={styles.how}>
                <h2>{account.scanTitle}</h2>
                <p>{account.scanMessage}</p>
              </div>
            )}
            <span>{account.orOpen}</span>
            <strong>{shownAddress(authorization.verificationUri)}</strong>
            <span>{account.andType}</span>
            <strong className={styles.userCode}>{authorization.userCode}</strong>
          </div>
        </div>
      )}
      <FormStatus text={hasBackend ? words : account.noBackend} isBusy={!isOver && hasBackend} />
      <FormLinks>
        {isOver && (
          <PillButton
            isMain
            focusId="qr:again"
            text={account.newCode}
            onSelect={() => providers.read(deviceSignInProvider.notifier).restart()}
          />
        )}
        <PillButton
          isFirst={!isOver}
          focusId="qr:email"
          text={account.useEmail}
          onSelect={onUseEmail}
        />
      </FormLinks>
    </div>
  );
}

/**
 * The whole table is built on each render, so messageOf also runs in phases other than error and
 * must cope with whatever error holds then.
 */
function useWords({ phase, isOffline, error }: DeviceSignInState): string {
  const { account } = useTexts();
  const messageOf = useAuthErrorMessage('credentials');
  const words: Readonly<Record<DeviceQrPhase, string>> = {
    loading: account.loadingCode,
    waiting: account.waitingForPhone,
    approved: account.phoneApproved,
    denied: account.phoneDenied,
    expired: account.codeExpired,
    error: messageOf(error),
  };
  // Being offline hides the words of the phase but not the code: a waiting code stays on the
  // screen above the backendAway text.
  return isOffline ? account.backendAway : words[phase];
}

/** Without what nobody types, and broken only where its parts end. */
function shownAddress(address: string): string {
  // The scheme must go first, since the pattern needs its two slashes side by side. Then each
  // slash gets a zero-width space after it, where a line may break: "host/tv" can wrap between
  // "host/" and "tv" and looks the same otherwise.
  return address.replace(/^https?:\/\//, '').replaceAll('/', '/\u200B');
}
