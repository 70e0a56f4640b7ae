/*
 * Draws the desktop home's row of titles to carry on with. Three providers feed it: the entries,
 * the title being resolved and a hint about another device. What the cards do on a click comes in
 * through the actions, which DesktopHomeBody shares between this rail and the hero.
 */
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ContinueCard } from '../../../orvy_design/cards/continue_card.tsx';
import { PagedRail } from '../../../orvy_design/rails/paged_rail.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import { homeResolvingItemProvider } from '../../titles/resolving_title.ts';
import type { HomeActions } from '../actions/use_home_actions.ts';
import {
  continueCardSubtitle,
  continueMetaLine,
  continueProgressFraction,
} from '../continue_texts.ts';
import { homeContinueEntriesProvider } from '../data/home_lists.ts';
import { otherDeviceResumeHintProvider } from '../data/other_device_hint.ts';

interface DesktopContinueRailProps {
  readonly actions: HomeActions;
  readonly inset: number;
}

export function DesktopContinueRail({ actions, inset }: DesktopContinueRailProps) {
  const texts = useTexts();
  const { home, details, titles, progress } = texts;
  const entries = useProvider(homeContinueEntriesProvider);
  // Each card compares its contentId with this, so just the entry being resolved shows itself busy
  // while the others stay as they are.
  const resolving = useProvider(homeResolvingItemProvider);
  const hint = useProvider(otherDeviceResumeHintProvider);
  // No entries means no rail at all, not even its heading. The return has to stay below the hooks,
  // since React needs them to run in the same order on each render.
  if (entries.length === 0) return null;
  return (
    <PagedRail
      title={home.continueWatching}
      height={251}
      gap={16}
      inset={inset}
      backLabel={details.previous}
      forwardLabel={details.next}
      cards={entries.map((entry) => (
        <ContinueCard
          key={entry.contentId}
          title={entry.shown.title}
          imageUrl={entry.shown.backdrop ?? entry.shown.poster}
          caption={continueCardSubtitle(texts, entry)}
          progress={continueProgressFraction(entry)}
          subtitle={continueMetaLine(texts, hint, entry)}
          isBusy={resolving === entry.contentId}
          onTap={() => actions.resume(entry)}
          onInfo={() => actions.openEntry(entry)}
          infoLabel={titles.moreInfo}
          onClear={() => actions.clearEntry(entry)}
          clearLabel={progress.clear}
        />
      ))}
    />
  );
}
