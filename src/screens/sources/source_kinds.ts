/*
 * Maps a source kind to its icon and its translated name. Both records are typed over all kinds,
 * so a kind added to the type doesn't compile until it has an entry in each.
 */
import account from '@material-symbols/svg-400/rounded/dns-fill.svg';
import addon from '@material-symbols/svg-400/rounded/extension-fill.svg';
import playlist from '@material-symbols/svg-400/rounded/playlist_play-fill.svg';
import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { SourceKind } from '../../sources/records/source_kind.ts';

const ICONS: Readonly<Record<SourceKind, string>> = {
  [SourceKind.xtream]: account,
  [SourceKind.m3u]: playlist,
  [SourceKind.stremio]: addon,
};

export function sourceKindIcon(kind: SourceKind): string {
  // A value outside the type at run time still gets an icon.
  return ICONS[kind] ?? playlist;
}

export function sourceKindLabel({ sourcePages }: OrvyL10n, kind: SourceKind): string {
  const labels: Readonly<Record<SourceKind, string>> = {
    [SourceKind.xtream]: sourcePages.xtream,
    [SourceKind.m3u]: sourcePages.m3u,
    [SourceKind.stremio]: sourcePages.stremio,
  };
  // Such a value is shown under its raw name.
  return labels[kind] ?? kind;
}
