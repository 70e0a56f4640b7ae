/*
 * Takes a four-digit PIN through an on-screen pad or the digit keys of a remote or keyboard. Both
 * ways end in `type`, which adds to the same `pin` state and hands the PIN to `onEntered` at the
 * fourth digit, without a button to confirm. Cancel calls `onEntered` with nothing.
 */
import backspace from '@material-symbols/svg-400/rounded/backspace.svg';
import { type ReactNode, useEffect, useState } from 'react';
import { useTexts } from '../../core/texts/use_texts.ts';
import { AlertDialog } from '../../orvy_design/dialogs/alert_dialog.tsx';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import styles from './profile_pin_dialog.module.css';
import type { PinDialogProps } from './profile_pin_dialog.tsx';

const DIGITS = ['1', '2', '3', '4', '5', '6', '7', '8', '9'];
/**
 * Its length is the length of a PIN, and its numbers are the positions: with two digits typed,
 * places 0 and 1 are filled.
 */
const PLACES = [0, 1, 2, 3];

/** Takes a PIN with a remote: by the keys on the screen, or its own for digits. */
export function ProfilePinPadDialog({
  title,
  errorText,
  isNew = false,
  onEntered,
}: PinDialogProps) {
  const { common, profiles } = useTexts();
  const [pin, setPin] = useState('');
  // With `123` typed, a 4 gives `1234` and sends it. A fifth digit is dropped, so a full PIN is
  // not sent again.
  const type = (digit: string) => {
    const next = pin + digit;
    if (next.length > PLACES.length) return;
    setPin(next);
    if (next.length === PLACES.length) onEntered(next);
  };
  const erase = () => setPin(pin.slice(0, -1));
  // Without a dependency list the listener is replaced after every render, so it sees the current
  // `pin`. Registered just once, it would keep adding to the empty one of the first render.
  useEffect(() => {
    const takeDigit = (event: KeyboardEvent) => {
      // Keys such as the arrows and Enter pass through untouched, so the focus can still move over
      // the pad.
      if (!/^\d$/.test(event.key)) return;
      // The last one closes this, and would go on into whatever field has the focus then.
      event.preventDefault();
      // A key held down counts once, though its repeats are kept from the page as well.
      if (!event.repeat) type(event.key);
    };
    window.addEventListener('keydown', takeDigit);
    return () => window.removeEventListener('keydown', takeDigit);
  });
  return (
    <AlertDialog title={title}>
      <p role="alert" className={styles.error}>
        {errorText}
      </p>
      <div className={styles.places} role="status" aria-label={`${pin.length} / ${PLACES.length}`}>
        {PLACES.map((place) => (
          <span key={place} data-filled={place < pin.length}>
            {isNew && pin[place]}
          </span>
        ))}
      </div>
      <div className={styles.pad}>
        {DIGITS.map((digit) => (
          <PadKey key={digit} label={digit} autofocus={digit === '5'} onPress={() => type(digit)}>
            {digit}
          </PadKey>
        ))}
        <PadKey label={common.cancel} isSmall onPress={() => onEntered()}>
          {common.cancel}
        </PadKey>
        <PadKey label="0" onPress={() => type('0')}>
          0
        </PadKey>
        <PadKey label={profiles.erase} onPress={erase}>
          <Icon image={backspace} size={22} />
        </PadKey>
      </div>
    </AlertDialog>
  );
}

interface PadKeyProps {
  /**
   * Used both as the spoken name and for the focus label, so no two keys of the pad may share one.
   */
  readonly label: string;
  readonly autofocus?: boolean;
  readonly isSmall?: boolean;
  readonly onPress: () => void;
  readonly children: ReactNode;
}

function PadKey({ label, autofocus, isSmall = false, onPress, children }: PadKeyProps) {
  return (
    <TvFocusable
      region="tv-page"
      label={`pin:${label}`}
      spokenName={label}
      borderRadius={12}
      autofocus={autofocus}
      onSelect={onPress}
    >
      <div className={styles.key} data-small={isSmall}>
        {children}
      </div>
    </TvFocusable>
  );
}
