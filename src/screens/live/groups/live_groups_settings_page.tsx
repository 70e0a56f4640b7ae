import icon from '@material-symbols/svg-400/rounded/tune.svg';
import { useState } from 'react';
import { startupProfileSyncProvider } from '../../../account/sync/startup_profile_sync.ts';
import { watchUser } from '../../../core/session/user_scope.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { LateLoader } from '../../../orvy_design/progress/late_loader.tsx';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { asyncProvider } from '../../../platform/providers/providers.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import { LiveGroupsManager } from './live_groups_manager.tsx';
import { loadLiveGroupsSourceEntries } from './live_groups_source_entry.ts';

/** As they are when a page opens, which has its own: what is changed there is read by the next one only. */
const createSourceEntries = () =>
  asyncProvider(
    (ref) => {
      // Another profile may be chosen over the page. What it chose on other devices comes a moment later.
      watchUser(ref);
      ref.watch(startupProfileSyncProvider, ({ status }) => status === 'syncing');
      return loadLiveGroupsSourceEntries(ref).catch(() => []);
    },
    { auto: true },
  );

/** "Live groups" in the settings. */
export function LiveGroupsSettingsPage() {
  const { liveGroups: texts } = useTexts();
  const [sourceEntries] = useState(createSourceEntries);
  // Not a part of it: to be shown again also where the next profile chose what was read of this one.
  const { value: entries } = useProvider(sourceEntries);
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
