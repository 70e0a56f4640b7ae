/*
 * Lists the kinds of source as rows of one card and reports the tapped kind to the caller, which
 * decides what follows. The import of a whole account works differently: its row opens a page by
 * itself and doesn't go through the caller's choice handler.
 */
import download from '@material-symbols/svg-400/rounded/download-fill.svg';
import { useTexts } from '../../core/texts/use_texts.ts';
import { IconBadge } from '../../orvy_design/rows/icon_badge.tsx';
import { SectionCard } from '../../orvy_design/rows/section_card.tsx';
import { SettingsRow } from '../../orvy_design/rows/settings_row.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { SourceKind } from '../../sources/records/source_kind.ts';
import { stremioAccountServiceProvider } from '../../sources/stremio/account/stremio_account_client.ts';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { sourceKindIcon, sourceKindLabel } from './source_kinds.ts';

interface SourceKindChoiceProps {
  /** Where a remote goes on, if people come back to the choice. */
  readonly lastChosen?: SourceKind;
  readonly onChosen: (kind: SourceKind) => void;
  /**
   * Runs once the promise of the pushed import page resolves. If it is left out, nothing happens
   * then.
   */
  readonly onImportClosed?: () => void;
}

/** What people may have at hand: an account, a playlist, an addon, or a whole Stremio account. */
export function SourceKindChoice({
  lastChosen = SourceKind.xtream,
  onChosen,
  onImportClosed,
}: SourceKindChoiceProps) {
  const texts = useTexts();
  const { sourcePages: words } = texts;
  const router = useRouter();
  // Rows ask for focus only in the TV layout, and there only the row of the kind chosen last, or
  // xtream if none was given.
  const isTv = useIsTvLayout();
  // Without an account service there is nothing to import from, so the row is left out.
  const canImport = useProvider(stremioAccountServiceProvider) !== '';
  // The order here is the order on screen. Stremio has to stay last, because its row drops the
  // divider when no import row follows it.
  const kinds = [
    [SourceKind.xtream, words.xtreamDetail],
    [SourceKind.m3u, words.m3uDetail],
    [SourceKind.stremio, words.stremioDetail],
  ] as const;
  return (
    <SectionCard>
      {kinds.map(([kind, detail]) => (
        <SettingsRow
          key={kind}
          label={`add-source:${kind}`}
          autofocus={isTv && kind === lastChosen}
          leading={<IconBadge icon={sourceKindIcon(kind)} size={40} />}
          title={sourceKindLabel(texts, kind)}
          subtitle={detail}
          hasChevron
          hasDivider={canImport || kind !== SourceKind.stremio}
          onTap={() => onChosen(kind)}
        />
      ))}
      {canImport && (
        <SettingsRow
          label="add-source:import"
          leading={<IconBadge icon={download} size={40} />}
          title={words.import}
          subtitle={words.importDetail}
          hasChevron
          onTap={() => void router.push('/settings/sources/import/stremio').then(onImportClosed)}
        />
      )}
    </SectionCard>
  );
}
