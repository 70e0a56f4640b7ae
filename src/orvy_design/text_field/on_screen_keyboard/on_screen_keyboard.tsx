/*
 * Lays out the keys for the chosen page and language and sends each press to the shared
 * TextEditor, which changes the input behind the keyboard. The typed text above the keys follows
 * the editor by itself, so this component keeps only the page and the shift state. Keys of a real
 * keyboard are caught on the root and go to the same editor. Arrow moves are governed separately,
 * by a policy that is bound to the root element once it is mounted.
 */
import backspace from '@material-symbols/svg-400/rounded/backspace.svg';
import cursorLeft from '@material-symbols/svg-400/rounded/chevron_left.svg';
import cursorRight from '@material-symbols/svg-400/rounded/chevron_right.svg';
import capitalsOn from '@material-symbols/svg-400/rounded/shift-fill.svg';
import capitals from '@material-symbols/svg-400/rounded/shift.svg';
import space from '@material-symbols/svg-400/rounded/space_bar.svg';
import { useEffect, useRef, useState, type KeyboardEvent } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { focusNodeOf } from '../../../tv_focus/elements/element_focus_node.ts';
import { governMoves } from '../../../tv_focus/scope/move_focus.ts';
import { Icon } from '../../icons/icon.tsx';
import { Key } from './key.tsx';
import { rowsOf, shortcutsFor, type KeyboardPage } from './keyboard_layout.ts';
import { KeyboardTraversalPolicy } from './keyboard_traversal_policy.ts';
import styles from './on_screen_keyboard.module.css';
import type { TextEditor } from './text_editor.ts';
import { TypedText } from './typed_text.tsx';

interface OnScreenKeyboardProps {
  readonly editor: TextEditor;
  /** What the text is. */
  readonly label: string;
  readonly obscureText: boolean;
  readonly inputMode: string | undefined;
  readonly onClose: () => void;
}

/** For whoever has nothing but arrows and OK. */
export function OnScreenKeyboard(props: OnScreenKeyboardProps) {
  const { editor, label, obscureText, inputMode, onClose } = props;
  const { keyboard: texts, localeName } = useTexts();
  const [page, setPage] = useState<KeyboardPage>('letters');
  const [isShifted, setIsShifted] = useState(false);
  const root = useKeyboardMoves();

  // Shift lasts for one key: whatever is typed through here, a space or a full stop included,
  // turns it off again. Erasing and moving the cursor leave it on.
  const type = (text: string) => {
    editor.insert(text);
    setIsShifted(false);
  };
  // The same key leads to a page and back: pressed on its own page, it returns to the letters.
  const turnTo = (other: KeyboardPage) => setPage(page === other ? 'letters' : other);
  // The order is that of rowsOf: digits first, then the three rows of the page. The empty defaults
  // satisfy the types, since the result is an array of no fixed length.
  const [digits = [], first = [], second = [], last = []] = rowsOf(page, localeName);
  const shortcuts = shortcutsFor(inputMode);
  // Builds the keys of one row. The focus starts on the first shortcut if the kind of text has
  // any, as for a URL, and otherwise on the first key below the digits, which is "q" in English.
  const typing = (keys: typeof digits, row: string) =>
    keys.map(({ text, span }, column) => {
      const typed = isShifted && text.length === 1 ? text.toLocaleUpperCase(localeName) : text;
      return (
        <Key
          // By its place, so that the focus stays where it is when the page changes.
          key={`${row} ${column}`}
          label={typed}
          span={span}
          autofocus={column === 0 && row === (shortcuts.length > 0 ? 'shortcuts' : 'first')}
          onPress={() => type(typed)}
        >
          {typed}
        </Key>
      );
    });

  return (
    <div ref={root} className={styles.keyboard} onKeyDown={(event) => typeItself(event, props)}>
      <TypedText {...{ editor, label, obscureText }} />
      <div className={styles.keys}>
        {typing(shortcuts, 'shortcuts')}
        {typing(digits, 'digits')}
        {typing(first, 'first')}
        {typing(second, 'second')}
        {page === 'letters' && (
          <Key label={texts.capitals} isOn={isShifted} onPress={() => setIsShifted(!isShifted)}>
            <Icon image={isShifted ? capitalsOn : capitals} />
          </Key>
        )}
        {typing(last, 'last')}
        <Key
          label={texts.erase}
          onPress={() => editor.deleteBackwards()}
          onLongPress={() => editor.clear()}
        >
          <Icon image={backspace} />
        </Key>
        <Key
          label={page === 'symbols' ? texts.letters : texts.symbols}
          onPress={() => turnTo('symbols')}
        >
          {page === 'symbols' ? 'abc' : '#+='}
        </Key>
        <Key
          label={page === 'accents' ? texts.letters : texts.accents}
          onPress={() => turnTo('accents')}
        >
          {page === 'accents' ? 'abc' : 'éà'}
        </Key>
        <Key label={texts.cursorLeft} onPress={() => editor.moveCursor('left')}>
          <Icon image={cursorLeft} />
        </Key>
        <Key label={texts.cursorRight} onPress={() => editor.moveCursor('right')}>
          <Icon image={cursorRight} />
        </Key>
        <Key label={texts.space} span={3} onPress={() => type(' ')}>
          <Icon image={space} />
        </Key>
        <Key label="." onPress={() => type('.')}>
          .
        </Key>
        <Key label={texts.done} span={2} isMain onPress={onClose}>
          {texts.done}
        </Key>
      </div>
    </div>
  );
}

/** Whoever has a real keyboard needs none on the screen: its first key goes into the text. Remotes have digits, too. */
function typeItself(event: KeyboardEvent, { editor, onClose }: OnScreenKeyboardProps): void {
  // Named keys such as "Enter" or "ArrowLeft" are longer than one character and pass on untouched.
  // So does the space, which would otherwise be typed instead of reaching the focused key.
  const isCharacter = event.key.length === 1 && event.key !== ' ';
  const isErasing = event.key === 'Backspace';
  // Combinations with Ctrl, Alt or Meta stay with the browser and the system.
  if (event.ctrlKey || event.altKey || event.metaKey || !(isCharacter || isErasing)) return;
  event.preventDefault();
  if (isErasing) editor.deleteBackwards();
  else editor.insert(event.key);
  // A digit may come from a remote, so the keyboard stays open after "5". After "x" or Backspace
  // it closes, and typing goes on in the field itself.
  if (!/\d/.test(event.key)) onClose();
}

/**
 * Puts the moves within the returned element under the keyboard's own policy. The effect runs
 * after mounting, when the ref is set, and hands what governMoves returns to React as its cleanup.
 */
function useKeyboardMoves() {
  const root = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const keyboard = root.current;
    if (!keyboard) return undefined;
    // Queries the document at each move, since the keys change with the page: the one for capitals
    // exists only among the letters.
    const findKeys = () =>
      Array.from(keyboard.querySelectorAll<HTMLElement>('[role="button"]'), focusNodeOf);
    return governMoves(keyboard, new KeyboardTraversalPolicy(findKeys));
  }, []);
  return root;
}
