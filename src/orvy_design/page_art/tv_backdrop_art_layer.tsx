import { useSyncExternalStore } from 'react';
import type { BackdropArtEntry, BackdropArtRegistry } from './backdrop_art_registry.ts';
import styles from './page_art.module.css';
import { TvBackdropArtItem } from './tv_backdrop_art_item.tsx';

/** The art of the pages on a TV, which fades over as they come and go. */
export function TvBackdropArtLayer({ registry }: { registry: BackdropArtRegistry }) {
  const { entries, preview } = useSyncExternalStore(registry.subscribe, () => registry.state);
  const shown = shownEntries(entries);
  const top = shown.at(-1);
  const cover = top && !top.art ? top.pageAnimation : undefined;
  return (
    <div className={`${styles.layer} ${styles.screen}`} aria-hidden>
      {preview && (
        <div key={preview.key} className={`${styles.art} ${styles.unseen}`}>
          {preview.view}
        </div>
      )}
      {shown.map(
        (entry, index) =>
          entry.art && (
            <TvBackdropArtItem
              key={entry.id}
              entry={entry}
              art={entry.art}
              isKeyChanged={shown[index - 1]?.art?.key !== entry.art.key}
              startExtent={startExtentOf(entry, shown[index - 1])}
              cover={cover}
            />
          ),
      )}
    </div>
  );
}

/** The topmost page that stands still, and those that move over it. */
function shownEntries(entries: readonly BackdropArtEntry[]): readonly BackdropArtEntry[] {
  const isStill = ({ pageAnimation }: BackdropArtEntry) =>
    !pageAnimation || pageAnimation.status === 'completed';
  return entries.slice(Math.max(entries.findLastIndex(isStill), 0));
}

/** Where the page below shows the same art at the same place, it grows from there. */
function startExtentOf(
  { art, scrollOffset }: BackdropArtEntry,
  below: BackdropArtEntry | undefined,
): number | undefined {
  if (!art || !below?.art || below.art.key !== art.key || below.art.extent > art.extent) return;
  const distance = Math.abs(scrollOffset.get() - below.scrollOffset.get());
  return distance <= 0.5 ? below.art.extent : undefined;
}
