/*
 * Shows one source: its counts, two switches, its history and what can be done with it.
 * SourceDetailsPage looks up the record and draws Details only when there is one, so the hooks in
 * there can rely on a source. Details works out from the kind, the health and the index state
 * which parts appear, while the work behind the rows is done by useSourceDetailsActions. No state
 * is kept here: the switches show what the record says.
 */
import guide from '@material-symbols/svg-400/rounded/calendar_month.svg';
import remove from '@material-symbols/svg-400/rounded/delete.svg';
import edit from '@material-symbols/svg-400/rounded/edit.svg';
import sync from '@material-symbols/svg-400/rounded/sync.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { guideUrlOfSource } from '../../../live/epg/guides/guide_source.ts';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { ActionRow } from '../../../orvy_design/rows/action_row.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { ToggleRow } from '../../../orvy_design/rows/toggle_row.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { isIndexedKind } from '../../../sources/records/source_kind.ts';
import type { SourceRecord } from '../../../sources/records/source_record.ts';
import { SourceCounts } from '../source_counts.tsx';
import { sourceKindLabel } from '../source_kinds.ts';
import { SourceNotFound } from '../source_not_found.tsx';
import { useSourceStatusLine } from '../source_state.ts';
import { useSource } from '../use_source.ts';
import { SourceHistory } from './source_history.tsx';
import { useSourceDetailsActions } from './use_source_details_actions.tsx';

export function SourceDetailsPage({ id }: { id: string }) {
  const { source, isLoaded } = useSource(id);
  // Before loading ends, a missing record proves nothing. Drawing nothing keeps the not-found page
  // from flashing up for a source that exists.
  if (!isLoaded) return null;
  return source ? <Details source={source} /> : <SourceNotFound />;
}

function Details({ source }: { source: SourceRecord }) {
  const texts = useTexts();
  const { sourcePages: words } = texts;
  const router = useRouter();
  const statusLine = useSourceStatusLine(source);
  const actions = useSourceDetailsActions(source);
  const { id, name, type, isActive } = source;
  // A kind that isn't indexed has no counts, no catalogue to sync and no guide row; the switches,
  // edit and delete remain.
  const isRead = isIndexedKind(type);
  // A guide address alone isn't enough: its row sits inside the block for indexed, active sources,
  // so it disappears with the sync row when the source is switched off.
  const hasGuide = guideUrlOfSource(source) !== undefined;
  // While the state is 'idle' the counts are left out, as three zeros would look like the finding
  // of an index. In the other states a number that the record lacks shows as 0: 120 channels and
  // nothing else gives 120, 0 and 0.
  const hasCounts = isRead && source.indexState !== 'idle';
  // Its first check failed, and somebody has mended what was wrong.
  const isReadyToUse = !isActive && source.health === 'healthy' && isRead && !source.lastIndexedAt;
  // isReadyToUse changes only the subtitle of the first switch; turning the source on is left to
  // people. A healthy source that was indexed once and then switched off has a lastIndexedAt, so
  // it keeps the usual subtitle. The sync row needs isActive because syncCatalog does nothing for
  // a source that is off.
  return (
    <SettingsSubpageScaffold
      title={name}
      description={`${sourceKindLabel(texts, type)} · ${statusLine}`}
      backLabel={words.sources}
    >
      {hasCounts && (
        <SourceCounts
          channels={source.channelCount ?? 0}
          films={source.lastIndexMovieCount ?? 0}
          series={source.lastIndexSeriesCount ?? 0}
        />
      )}
      <SectionCard>
        <ToggleRow
          label="source:active"
          title={words.active}
          subtitle={isReadyToUse ? words.canBeUsed : words.activeDetail}
          value={isActive}
          onChanged={actions.setActive}
          hasDivider
        />
        <ToggleRow
          label="source:single-device"
          title={words.singleDevice}
          subtitle={words.singleDeviceDetail}
          value={source.enforceSingleDevicePlayback}
          onChanged={actions.setSingleDevice}
        />
      </SectionCard>
      <SourceHistory source={source} />
      <SectionCard>
        {isRead && isActive && (
          <>
            <ActionRow
              label="source:sync"
              icon={sync}
              title={words.syncCatalog}
              onTap={actions.syncCatalog}
              hasDivider
            />
            {hasGuide && (
              <ActionRow
                label="source:refresh-guide"
                icon={guide}
                title={words.refreshEpg}
                onTap={actions.refreshGuide}
                hasDivider
              />
            )}
          </>
        )}
        <ActionRow
          label="source:edit"
          icon={edit}
          title={words.edit}
          onTap={() => void router.push(`/settings/sources/${encodeURIComponent(id)}/edit`)}
          hasDivider
        />
        <ActionRow
          label="source:delete"
          icon={remove}
          isDestructive
          title={words.delete}
          onTap={actions.delete}
        />
      </SectionCard>
    </SettingsSubpageScaffold>
  );
}
