import { useEffect, useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react';
import styles from './on_screen_keyboard.module.css';
import type { TextEditor } from './text_editor.ts';

/** Long enough to see whether it was the right key. */
const LAST_SHOWN_MS = 1500;

interface TypedTextProps {
  readonly editor: TextEditor;
  readonly label: string;
  readonly obscureText: boolean;
}

/** The text above the keys, since they may cover its field. */
export function TypedText({ editor, label, obscureText }: TypedTextProps) {
  const text = useSyncExternalStore(editor.subscribe, () => editor.text);
  const position = useSyncExternalStore(editor.subscribe, () => editor.cursor);
  const cursor = useRef<HTMLSpanElement>(null);
  useLayoutEffect(() => {
    cursor.current?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  });
  const isLastShown = useIsJustTyped(text, position);
  const shown = (part: string) => (obscureText ? '•'.repeat(Array.from(part).length) : part);
  const before = Array.from(text.slice(0, position));
  const last = isLastShown ? before.pop() : undefined;
  return (
    <div className={styles.typed}>
      {label && <span className={styles.label}>{label}</span>}
      <output className={styles.text}>
        {shown(before.join(''))}
        {last}
        <span ref={cursor} className={styles.cursor} />
        {shown(text.slice(position))}
      </output>
    </div>
  );
}

/** Whether what stands before the cursor was typed a moment ago. */
function useIsJustTyped(text: string, position: number): boolean {
  const [known, setKnown] = useState({ text, typedAt: -1 });
  if (text !== known.text) {
    setKnown({ text, typedAt: text.length > known.text.length ? position : -1 });
  }
  useEffect(() => {
    const forget = () => setKnown((old) => ({ ...old, typedAt: -1 }));
    const timer = setTimeout(forget, LAST_SHOWN_MS);
    return () => clearTimeout(timer);
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- each letter begins the wait anew
  }, [text]);
  return known.typedAt === position;
}
