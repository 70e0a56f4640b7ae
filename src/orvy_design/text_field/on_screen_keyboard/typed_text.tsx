import { useLayoutEffect, useRef, useSyncExternalStore } from 'react';
import styles from './on_screen_keyboard.module.css';
import type { TextEditor } from './text_editor.ts';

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
  const shown = (part: string) => (obscureText ? '•'.repeat(Array.from(part).length) : part);
  return (
    <div className={styles.typed}>
      {label && <span className={styles.label}>{label}</span>}
      <output className={styles.text}>
        {shown(text.slice(0, position))}
        <span ref={cursor} className={styles.cursor} />
        {shown(text.slice(position))}
      </output>
    </div>
  );
}
