/*
 * Shows how well the channels are covered, the list of guides to order, switch or remove, a row
 * that refreshes them all, and a form for a new one. Every edit goes through change from
 * useGuideList as a function from the stored list to the next one, so the page holds no copy of
 * its own. The stored list can be longer than the shown one, as the guide of a source that is off
 * stays in it.
 */
import refresh from '@material-symbols/svg-400/rounded/refresh.svg';
import type { EpgGuide } from '../../../core/settings/epg_guide.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { guideRefreshCoordinatorProvider } from '../../../indexing/guides/guide_refresh_coordinator.ts';
import { guideRefreshingProvider } from '../../../indexing/guides/guide_refresh_states.ts';
import { epgCoverageProvider } from '../../../live/epg/guide_providers.ts';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { useErrorSnackBar } from '../../../orvy_design/pages/use_error_snack_bar.ts';
import { ActionRow } from '../../../orvy_design/rows/action_row.tsx';
import { LabelNote } from '../../../orvy_design/rows/label_note.tsx';
import { MovableList } from '../../../orvy_design/rows/movable_list.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { Address } from '../../../platform/address/address.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import type { SourceRecord } from '../../../sources/records/source_record.ts';
import { activeSourcesProvider } from '../../../sources/store/active_sources.ts';
import { AddGuideForm } from './add_guide_form.tsx';
import { withShownGuides } from './change_guide_list.ts';
import { EpgCoverageCard } from './epg_coverage_card.tsx';
import { GuideRow } from './guide_row.tsx';
import { useGuideList } from './use_guide_list.ts';

/** Where the programmes of the channels come from; the first guide that knows a channel counts. */
export function GuideSettingsPage() {
  const { guides: words } = useTexts();
  const providers = useProviders();
  const showErrorSnackBar = useErrorSnackBar();
  const { value: stats } = useProvider(epgCoverageProvider);
  // Busy as long as at least one guide is being refreshed, whoever started it.
  const isRefreshing = useProvider(guideRefreshingProvider, ({ size }) => size > 0);
  const { guides, change } = useGuideList();
  const sources = useProvider(activeSourcesProvider, ({ value }) => value ?? []);
  // A failure ends in the snack bar, so nothing is left to await and the promise can be dropped.
  const refreshAll = () =>
    void providers
      .read(guideRefreshCoordinatorProvider)
      .refreshAll({ force: true })
      .catch(showErrorSnackBar);
  // The name is worked out here because MovableList needs it for each item and the row shows the
  // same one.
  const items = guides.map((guide) => ({ guide, key: guide.id, name: guideName(guide, sources) }));
  // A move hands over only the shown guides, and withShownGuides fits them back among the hidden
  // ones: with "one off two" stored and "off" hidden, moving "one" down gives "two off one".
  // Switching and removing find their guide by id, so they leave hidden ones alone. A new guide
  // goes to the end and is thus asked last. Without guides the refresh row has no onTap.
  return (
    <SettingsSubpageScaffold title={words.guides} description={words.guidesDescription}>
      <EpgCoverageCard stats={stats} />
      <SectionCard>
        {items.length === 0 && <LabelNote text={words.noGuides} inset="12px 16px" />}
        <MovableList
          items={items}
          onMoved={(moved) =>
            change((stored) =>
              withShownGuides(
                stored,
                moved.map(({ guide }) => guide),
              ),
            )
          }
        >
          {({ guide, name }, mover) => (
            <GuideRow
              guide={guide}
              name={name}
              mover={mover}
              hasRemovable={guides.some(({ kind }) => kind === 'custom')}
              onEnabled={(enabled) =>
                change((stored) =>
                  stored.map((each) => (each.id === guide.id ? { ...each, enabled } : each)),
                )
              }
              onRemoved={() => change((stored) => stored.filter(({ id }) => id !== guide.id))}
            />
          )}
        </MovableList>
        <ActionRow
          label="guides:refresh"
          icon={refresh}
          title={words.refreshEpg}
          isBusy={isRefreshing}
          onTap={guides.length > 0 ? refreshAll : undefined}
        />
      </SectionCard>
      <AddGuideForm onAdded={(guide) => change((stored) => [...stored, guide])} />
    </SettingsSubpageScaffold>
  );
}

/** A source's guide is called like the source. The address of another may hold a password. */
function guideName(guide: EpgGuide, sources: readonly SourceRecord[]): string {
  if (guide.kind === 'sourceOwn') {
    // The source may be missing, for example while the sources still load, and then the id stands
    // in.
    return sources.find(({ id }) => id === guide.sourceId)?.name ?? guide.id;
  }
  // The person's own label wins. Otherwise only the host is shown, never the whole address, and an
  // address that can't be parsed, such as an empty one, leaves the id.
  return guide.label ?? Address.parse(guide.url ?? '')?.host ?? guide.id;
}
