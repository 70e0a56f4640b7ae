/*
 * Turns the entries for continued watching into the plain items that the shared rail draws, and
 * turns the positions the rail reports back into entries for the home's actions.
 */
import { useTexts } from '../../../core/texts/use_texts.ts';
import { HomeContinueRail } from '../../../orvy_design/rails/home_continue_rail.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import { homeResolvingItemProvider } from '../../titles/resolving_title.ts';
import type { HomeActions } from '../actions/use_home_actions.ts';
import { continueEntrySubtitle, continueProgressFraction, episodeCode } from '../continue_texts.ts';
import { homeContinueEntriesProvider } from '../data/home_lists.ts';
import { otherDeviceResumeHintProvider } from '../data/other_device_hint.ts';
import { useIsTablet } from './hero_layout.ts';

export function MobileContinueRail({ actions }: { actions: HomeActions }) {
  const texts = useTexts();
  const entries = useProvider(homeContinueEntriesProvider);
  // Read once for the whole rail and compared with each entry's contentId, so at most the matching
  // card is busy.
  const resolving = useProvider(homeResolvingItemProvider);
  const hint = useProvider(otherDeviceResumeHintProvider);
  const isTablet = useIsTablet();
  // Comes after all the hooks, so their order holds when the list becomes empty or fills up. With
  // no entries, the heading goes as well.
  if (entries.length === 0) return null;
  // Wraps an action on an entry as a handler for an index. The index counts in the entries of this
  // render, so the rail's items must keep their order and number.
  const at = (act: (entry: (typeof entries)[number]) => void) => (index: number) => {
    const entry = entries[index];
    // An index beyond the list finds no entry and is ignored.
    if (entry) act(entry);
  };
  return (
    <HomeContinueRail
      title={texts.home.continueWatching}
      isTablet={isTablet}
      infoLabel={texts.home.viewDetails}
      entries={entries.map((entry) => ({
        id: entry.contentId,
        title: entry.shown.title,
        progress: continueProgressFraction(entry) ?? 0,
        imageUrl: entry.shown.backdrop ?? entry.shown.poster,
        subtitle: continueEntrySubtitle(texts, hint, entry) ?? episodeCode(entry.progress),
        isBusy: resolving === entry.contentId,
      }))}
      onOpen={at(actions.resume)}
      onLongPress={at(actions.clearEntry)}
      onInfo={at(actions.openEntry)}
    />
  );
}
