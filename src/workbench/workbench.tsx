/*
 * Shows one example on one surface, with buttons to change either. The address holds the choice: a
 * click writes it there, and the state is read back from it, so a reload shows the same. When
 * `alone` is set, the buttons and the frame are left out.
 */
import { useState } from 'react';
import type { Host } from '../platform/host/host.ts';
import { OnSurface } from './on_surface.tsx';
import styles from './workbench.module.css';
import {
  addressOf,
  readChoice,
  SURFACE_SIZES,
  SURFACES,
  type WorkbenchChoice,
} from './workbench_choice.ts';
import type { WorkbenchItem } from './workbench_item.ts';

interface WorkbenchProps {
  readonly host: Host;
  readonly items: readonly WorkbenchItem[];
}

/** Every component, one at a time, on the surface that is chosen. */
export function Workbench({ host, items }: WorkbenchProps) {
  const [choice, setChoice] = useState(() => readChoice(location.href, items));
  const { item, surface, alone } = choice;

  // Takes just what changes and keeps the rest. Reading the address back settles choices that do
  // not go together: if `tv` is shown and the new item names only `mobile`, `readChoice` falls
  // back to `mobile`. `replaceState` adds no history entry, so clicks do not pile up behind the
  // Back button.
  const choose = (change: Partial<WorkbenchChoice>): void => {
    history.replaceState(null, '', addressOf({ ...choice, ...change }));
    setChoice(readChoice(location.href, items));
  };

  const content = <OnSurface surface={surface}>{item?.render({ host, surface })}</OnSurface>;
  // No buttons are drawn here; the way back is an address without `alone`.
  if (alone) return <main className={styles.alone}>{content}</main>;
  return (
    <div className={styles.workbench}>
      <nav className={styles.items} aria-label="Components">
        {items.map((other) => (
          <button
            key={other.name}
            type="button"
            aria-pressed={other === item}
            onClick={() => choose({ item: other })}
          >
            {other.name}
          </button>
        ))}
      </nav>
      <main className={styles.bench}>
        <header className={styles.surfaces} role="group" aria-label="Surface">
          {SURFACES.map((name) => (
            <button
              key={name}
              type="button"
              aria-pressed={name === surface}
              disabled={item?.surfaces && !item.surfaces.includes(name)}
              onClick={() => choose({ surface: name })}
            >
              {name} {SURFACE_SIZES[name].width} × {SURFACE_SIZES[name].height}
            </button>
          ))}
          <button type="button" onClick={() => choose({ alone: true })}>
            Fill the window
          </button>
        </header>
        <section
          key={`${item?.name} ${surface}`}
          className={styles.surface}
          style={SURFACE_SIZES[surface]}
        >
          {content}
        </section>
      </main>
    </div>
  );
}
