/*
 * Puts the Simkl settings view on a titled settings subpage and adds no logic or state.
 */
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { SimklSettingsView } from './simkl_settings_view.tsx';

export function SimklSettingsPage() {
  return (
    <SettingsSubpageScaffold title="Simkl">
      <SimklSettingsView />
    </SettingsSubpageScaffold>
  );
}
