/*
 * Tells people that a source doesn't exist and offers a way to the list. It takes no props and
 * looks nothing up, so the caller decides when a source counts as missing.
 */
import searchOff from '@material-symbols/svg-400/rounded/search_off-fill.svg';
import { useTexts } from '../../core/texts/use_texts.ts';
import { SettingsSubpageScaffold } from '../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { OrvyStatePanel } from '../../orvy_design/state_panel/orvy_state_panel.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';

/** The whole page of a source that isn't there. */
export function SourceNotFound() {
  const { sourcePages: words } = useTexts();
  const router = useRouter();
  return (
    <SettingsSubpageScaffold title={words.sources} backLabel={words.sources}>
      <OrvyStatePanel
        density="section"
        tone="neutral"
        icon={searchOff}
        title={words.notFound}
        message={words.notFoundDetail}
        primaryAction={{
          label: words.toSources,
          focusId: 'source:to-sources',
          // Goes to a fixed address instead of back, so the target is the same wherever the page
          // was opened from.
          onPressed: () => router.go('/settings/sources'),
        }}
      />
    </SettingsSubpageScaffold>
  );
}
