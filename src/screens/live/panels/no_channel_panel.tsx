/*
 * Fills the live page with a neutral notice that there is no channel, and adds a hint about hidden
 * adult groups when the index counts at least one.
 */
import icon from '@material-symbols/svg-400/rounded/tv_off.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import type { LiveCatalogIndex } from '../../../live/groups/live_catalog_index.ts';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import type { OrvyStateAction } from '../../../orvy_design/state_panel/state_actions.tsx';

interface NoChannelPanelProps {
  readonly index?: LiveCatalogIndex;
  readonly action?: OrvyStateAction;
}

export function NoChannelPanel({ index, action }: NoChannelPanelProps) {
  const { live: texts } = useTexts();
  // A missing index counts as 0, and at 0 the panel gets undefined instead of a sentence about
  // zero groups.
  const hidden = index?.hiddenAdultGroupCount ?? 0;
  return (
    <OrvyStatePanel
      density="page"
      tone="neutral"
      icon={icon}
      title={texts.noChannel}
      message={texts.noChannelHint}
      hint={hidden > 0 ? texts.hiddenAdultGroups(hidden) : undefined}
      primaryAction={action}
    />
  );
}
