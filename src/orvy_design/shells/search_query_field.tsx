import close from '@material-symbols/svg-400/rounded/close.svg';
import search from '@material-symbols/svg-400/rounded/search.svg';
import type { KeyboardEvent, RefObject } from 'react';
import { useTexts } from '../../core/texts/use_texts.ts';
import { Icon } from '../icons/icon.tsx';
import styles from './search_query_field.module.css';

export interface SearchQueryFieldProps {
  readonly field: RefObject<HTMLInputElement | null>;
  readonly text: string;
  readonly hint: string;
  /** For every change that the user makes, emptying included. */
  readonly onType: (text: string) => void;
  readonly onFocus: () => void;
  /** The keyboard went on to something else. */
  readonly onLeave: () => void;
  readonly onArrow: (step: 1 | -1) => void;
  readonly onEnter: () => void;
  /** The field loses the focus afterwards; without it Escape is left to others. */
  readonly onEscape?: (() => void) | undefined;
  /** The list below the field, while it is shown, and what is highlighted in it. */
  readonly listId?: string | undefined;
  readonly highlightedId?: string | undefined;
}

/** Where the shells of phone and desktop are searched. */
export function SearchQueryField(props: SearchQueryFieldProps) {
  const { field, text, hint, onType, listId } = props;
  const { shell } = useTexts();
  return (
    <form
      role="search"
      className={styles.field}
      onBlur={({ currentTarget, relatedTarget }) => {
        if (relatedTarget && !currentTarget.contains(relatedTarget)) props.onLeave();
      }}
      // Some keyboards of phones send the form without an Enter.
      onSubmit={(event) => {
        event.preventDefault();
        props.onEnter();
      }}
    >
      <Icon image={search} size={18} className={styles.glass} />
      <input
        ref={field}
        role="combobox"
        aria-autocomplete="list"
        aria-expanded={listId !== undefined}
        aria-controls={listId}
        aria-activedescendant={props.highlightedId}
        aria-label={hint}
        autoCapitalize="none"
        autoComplete="off"
        enterKeyHint="search"
        placeholder={hint}
        spellCheck={false}
        value={text}
        onChange={({ target }) => onType(target.value)}
        onFocus={props.onFocus}
        onKeyDown={(event) => takeKey(event, props)}
      />
      {text !== '' && (
        <button
          type="button"
          className={styles.clear}
          aria-label={shell.clearSearch}
          // The field keeps the focus, and a phone its keyboard.
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => onType('')}
        >
          <Icon image={close} size={16} />
        </button>
      )}
    </form>
  );
}

function takeKey(event: KeyboardEvent<HTMLInputElement>, props: SearchQueryFieldProps): void {
  const { onArrow, onEnter, onEscape } = props;
  if (event.nativeEvent.isComposing) return;
  const actions: Readonly<Record<string, (() => void) | undefined>> = {
    ArrowDown: () => onArrow(1),
    ArrowUp: () => onArrow(-1),
    Enter: onEnter,
    Escape:
      onEscape &&
      (() => {
        onEscape();
        event.currentTarget.blur();
      }),
  };
  const action = actions[event.key];
  if (!action) return;
  event.preventDefault();
  event.stopPropagation();
  action();
}
