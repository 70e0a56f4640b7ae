/*
 * Tells people that there are channels but no group to show, and offers the group manager as the
 * way out. LiveContent shows it when the index has channels and its groups are empty.
 */
import manage from '@material-symbols/svg-400/rounded/tune.svg';
import icon from '@material-symbols/svg-400/rounded/visibility_off.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import type { LiveCatalogIndex } from '../../../live/groups/live_catalog_index.ts';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { openGroupManager } from '../groups/open_group_manager.tsx';

export function AllGroupsHiddenPanel({ index }: { index: LiveCatalogIndex }) {
  const { live: texts } = useTexts();
  const providers = useProviders();
  const router = useRouter();
  // Adult groups are counted apart, and the hint appears only above 0, so nobody reads about none
  // being hidden.
  const hidden = index.hiddenAdultGroupCount;
  return (
    <OrvyStatePanel
      density="page"
      tone="invite"
      icon={icon}
      title={texts.allHidden}
      message={texts.allHiddenHint}
      hint={hidden > 0 ? texts.hiddenAdultGroups(hidden) : undefined}
      primaryAction={{
        label: texts.manageGroups,
        icon: manage,
        focusId: 'live:manage-hidden-groups',
        // The promise is dropped on purpose, as the button has nothing to do after the manager
        // opens.
        onPressed: () => void openGroupManager(providers, router),
      }}
    />
  );
}
