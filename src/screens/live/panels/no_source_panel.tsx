/*
 * Invites the viewer to add a source when live has none, with a single button that pushes the page
 * for adding one.
 */
import add from '@material-symbols/svg-400/rounded/add.svg';
import icon from '@material-symbols/svg-400/rounded/live_tv.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';

export function NoSourcePanel() {
  const { live: texts } = useTexts();
  const router = useRouter();
  return (
    <OrvyStatePanel
      density="page"
      tone="invite"
      icon={icon}
      title={texts.noSource}
      message={texts.activateSource}
      primaryAction={{
        label: texts.addSource,
        icon: add,
        focusId: 'live:add-source',
        // void drops the promise that push returns, so the handler itself gives nothing back to
        // the button.
        onPressed: () => void router.push('/settings/sources/add'),
      }}
    />
  );
}
