/*
 * Stacks the ranking rules, the user agent field and the maintenance actions on one subpage; each
 * of them reads and saves its own state, so the page hands nothing down.
 */
import { useTexts } from '../../../core/texts/use_texts.ts';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { MaintenanceActions } from './maintenance_actions.tsx';
import { RankingRules } from './ranking_rules.tsx';
import { UserAgentField } from './user_agent_field.tsx';

export function AdvancedSettingsPage() {
  const { settings: words } = useTexts();
  return (
    <SettingsSubpageScaffold title={words.advanced}>
      <RankingRules />
      <UserAgentField />
      <MaintenanceActions />
    </SettingsSubpageScaffold>
  );
}
