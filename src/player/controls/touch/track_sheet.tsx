import type { Layers } from '../../../platform/navigator/router.ts';
import type { TrackEntry } from '../../scaffold/tracks/use_track_entries.ts';
import { PlayerSheetRow, showPlayerSheet } from './player_sheet.tsx';

/** Lets the viewer choose a track; none when the sheet is closed in another way. */
export function showTrackSheet(
  layers: Layers,
  title: string,
  entries: readonly TrackEntry[],
): Promise<string | undefined> {
  return showPlayerSheet<string>(layers, title, (close) =>
    entries.map(({ id, ...entry }) => (
      <PlayerSheetRow key={id} {...entry} onTap={() => close(id)} />
    )),
  );
}
