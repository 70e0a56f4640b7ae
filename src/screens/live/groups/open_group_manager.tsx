/*
 * Loads the entries first and only then opens LiveGroupsManager, as a bottom sheet on mobile and
 * as a dialog on other surfaces. A failing load rejects before anything is shown.
 */
import { appSurfaceOf } from '../../../core/environment/surface_detection.ts';
import { showDialog } from '../../../orvy_design/dialogs/show_dialog.tsx';
import { showBottomSheet } from '../../../orvy_design/panels/bottom_sheet.tsx';
import type { Router } from '../../../platform/navigator/router.ts';
import type { Reader } from '../../../platform/providers/providers.ts';
import { LiveGroupsManager } from './live_groups_manager.tsx';
import { loadLiveGroupsSourceEntries } from './live_groups_source_entry.ts';
import styles from './open_group_manager.module.css';

/** Shows the groups over the live page. */
export async function openGroupManager(providers: Reader, router: Router): Promise<void> {
  const entries = await loadLiveGroupsSourceEntries(providers);
  // Checked after the load, not before: people may have left the live page meanwhile, and the
  // manager would open over another one.
  if (entries.length === 0 || router.state.path !== '/live') return;
  const surface = appSurfaceOf(providers);
  const manager = (
    <div className={styles.frame} data-surface={surface}>
      <LiveGroupsManager entries={entries} />
    </div>
  );
  await (surface === 'mobile'
    ? showBottomSheet(router, () => manager)
    : showDialog(router, () => manager));
}
