/*
 * Draws 36 character keys followed by space, delete and clear, and reports each press through a
 * callback. It holds no text itself: the parent owns the string and decides what a press does to
 * it. Both kinds of key wrap a TvFocusable in the region "tv-page", whose onSelect becomes the
 * press.
 */
import backspace from '@material-symbols/svg-400/rounded/backspace.svg';
import clear from '@material-symbols/svg-400/rounded/close.svg';
import space from '@material-symbols/svg-400/rounded/space_bar.svg';
import type { ReactNode } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import styles from './tv_on_screen_keyboard.module.css';

/**
 * The order here is the order of the keys, and "A" has to stay among them, because the key with
 * that label is the entry point.
 */
const KEYS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789'.split('');
const ENTRY_PRIORITY = 90;

interface TvOnScreenKeyboardProps {
  /**
   * Gets a lower-case letter or a digit, though the key shows a capital: "Q" reports "q".
   */
  readonly onCharacter: (character: string) => void;
  readonly onSpace: () => void;
  readonly onBackspace: () => void;
  readonly onClear: () => void;
}

/** Letters and digits for a remote, as large as the container around them has room. */
export function TvOnScreenKeyboard(props: TvOnScreenKeyboardProps) {
  const { search } = useTexts();
  return (
    <div className={styles.keys}>
      {KEYS.map((label) => (
        <TvKeyboardKey
          key={label}
          label={`kb:${label}`}
          isFirst={label === 'A'}
          onPressed={() => props.onCharacter(label.toLowerCase())}
        >
          {label}
        </TvKeyboardKey>
      ))}
      <TvKeyboardActionKey icon={space} name={search.space} isWide onPressed={props.onSpace} />
      <TvKeyboardActionKey
        icon={backspace}
        name={search.deleteLast}
        onPressed={props.onBackspace}
      />
      <TvKeyboardActionKey icon={clear} name={search.clear} onPressed={props.onClear} />
    </div>
  );
}

interface KeyProps {
  /**
   * Names the key for the focus, as in "kb:A"; what it shows comes from children.
   */
  readonly label: string;
  readonly isFirst: boolean;
  readonly onPressed: () => void;
  readonly children: ReactNode;
}

function TvKeyboardKey({ label, isFirst, onPressed, children }: KeyProps) {
  return (
    <TvFocusable
      region="tv-page"
      label={label}
      isEntryPoint={isFirst}
      priority={isFirst ? ENTRY_PRIORITY : undefined}
      borderRadius={12}
      onSelect={onPressed}
    >
      <div className={styles.key}>{children}</div>
    </TvFocusable>
  );
}

interface ActionKeyProps {
  readonly icon: string;
  /**
   * Spoken for the key, which shows nothing but an icon.
   */
  readonly name: string;
  readonly isWide?: boolean;
  readonly onPressed: () => void;
}

function TvKeyboardActionKey({ icon, name, isWide = false, onPressed }: ActionKeyProps) {
  return (
    <div className={isWide ? styles.wide : undefined}>
      <TvFocusable region="tv-page" borderRadius={12} spokenName={name} onSelect={onPressed}>
        <div className={styles.actionKey}>
          <Icon image={icon} size={22} />
        </div>
      </TvFocusable>
    </div>
  );
}
