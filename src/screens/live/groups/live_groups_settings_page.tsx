import icon from '@material-symbols/svg-400/rounded/tune.svg';
import { useEffect, useState } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { LateLoader } from '../../../orvy_design/progress/late_loader.tsx';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { useProviders } from '../../../platform/providers/react.tsx';
import { LiveGroupsManager } from './live_groups_manager.tsx';
import {
  type LiveGroupsSourceEntry,
  loadLiveGroupsSourceEntries,
} from './live_groups_source_entry.ts';

/** "Live groups" in the settings. */
export function LiveGroupsSettingsPage() {
  const { liveGroups: texts } = useTexts();
  const entries = useSourceEntries();
  return (
    <SettingsSubpageScaffold title={texts.page} description={texts.pageHint}>
      {!entries && <LateLoader size="xl" />}
      {entries?.length === 0 && (
        <OrvyStatePanel
          density="section"
          tone="invite"
          icon={icon}
          title={texts.page}
          message={texts.none}
        />
      )}
      {entries && entries.length > 0 && <LiveGroupsManager entries={entries} isEmbedded />}
    </SettingsSubpageScaffold>
  );
}

/** As they were when the page opened; none at all when they can't be read. */
function useSourceEntries(): readonly LiveGroupsSourceEntry[] | undefined {
  const providers = useProviders();
  const [entries, setEntries] = useState<readonly LiveGroupsSourceEntry[]>();
  useEffect(() => {
    loadLiveGroupsSourceEntries(providers).then(setEntries, () => setEntries([]));
  }, [providers]);
  return entries;
}
