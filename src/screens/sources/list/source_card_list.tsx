/*
 * Lists sources as rows that can be moved, switched on or off, and tapped to open their page. The
 * order and the switches are drawn from the records passed in; a move goes to the sources notifier
 * and a switch to `switchSource`, without a copy being kept here. If either fails, an error snack
 * bar tells of it.
 */
import type { ReactNode } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { switchSource } from '../../../indexing/editing/switch_source.ts';
import { SwitchButton } from '../../../orvy_design/controls/switch_button.tsx';
import { useErrorSnackBar } from '../../../orvy_design/pages/use_error_snack_bar.ts';
import { IconBadge } from '../../../orvy_design/rows/icon_badge.tsx';
import { MovableList } from '../../../orvy_design/rows/movable_list.tsx';
import { RowWithControls } from '../../../orvy_design/rows/row_with_controls.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { SettingsRow } from '../../../orvy_design/rows/settings_row.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { useIsWideScreen } from '../../../platform/screen/use_is_wide_screen.ts';
import type { SourceRecord } from '../../../sources/records/source_record.ts';
import { sourcesNotifierProvider } from '../../../sources/store/sources_notifier.ts';
import { sourceKindIcon, sourceKindLabel } from '../source_kinds.ts';
import { useSourceStatusLine } from '../source_state.ts';

/**
 * Given to `useIsWideScreen`, which decides whether the rows have icons.
 */
const ICONS_FROM_PX = 600;

export function SourceCardList({ sources }: { sources: readonly SourceRecord[] }) {
  const providers = useProviders();
  const showErrorSnackBar = useErrorSnackBar();
  // The record travels inside its item, so `reorder` gets the records back without looking them up
  // by id.
  const items = sources.map((source) => ({ source, key: source.id, name: source.name }));
  const reorder = (moved: typeof items) => {
    // All records are handed over in their new order, not just the one that moved.
    const records = moved.map(({ source }) => source);
    providers.read(sourcesNotifierProvider.notifier).reorder(records).catch(showErrorSnackBar);
  };
  return (
    <SectionCard>
      <MovableList items={items} onMoved={(moved) => reorder([...moved])}>
        {({ source }, mover) => (
          <SourceCard source={source} mover={mover} hasDivider={source !== sources.at(-1)} />
        )}
      </MovableList>
    </SectionCard>
  );
}

interface SourceCardProps {
  readonly source: SourceRecord;
  /**
   * What `MovableList` supplies for moving this row, drawn after the switch.
   */
  readonly mover: ReactNode;
  /**
   * False for the last of `sources`, so that no line is drawn beneath it.
   */
  readonly hasDivider: boolean;
}

/**
 * A component of its own because it calls hooks for a single source, which the list can't do in a
 * loop.
 */
function SourceCard({ source, mover, hasDivider }: SourceCardProps) {
  const texts = useTexts();
  const router = useRouter();
  const providers = useProviders();
  const showErrorSnackBar = useErrorSnackBar();
  const statusLine = useSourceStatusLine(source);
  const hasIcon = useIsWideScreen(ICONS_FROM_PX);
  const { id, name, type, isActive } = source;
  // Doesn't touch `isActive`, which is read from the record: the row shows the change once a new
  // record is passed in. `void` is fine here, as a rejection is caught.
  const setActive = (wanted: boolean) =>
    void switchSource(providers, id, wanted).catch(showErrorSnackBar);
  return (
    <RowWithControls
      hasDivider={hasDivider}
      controls={
        <>
          <SwitchButton
            focusId={`source:switch:${id}`}
            name={texts.sourcePages.sourceInUse(name)}
            isOn={isActive}
            onChanged={setActive}
          />
          {mover}
        </>
      }
    >
      <SettingsRow
        label={`source:${id}`}
        leading={hasIcon && <IconBadge icon={sourceKindIcon(type)} size={36} isAccent={isActive} />}
        title={name}
        subtitle={`${sourceKindLabel(texts, type)} · ${statusLine}`}
        onTap={() => void router.push(`/settings/sources/${encodeURIComponent(id)}`)}
      />
    </RowWithControls>
  );
}
