/*
 * Shows the state of the link as a settings row without an action. The tone picks what stands in
 * front: a progress circle for 'busy', otherwise the image and colour that ICONS holds for it.
 */
import check from '@material-symbols/svg-400/rounded/check_circle-fill.svg';
import warning from '@material-symbols/svg-400/rounded/warning-fill.svg';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { ProgressCircle } from '../../../orvy_design/progress/progress_circle.tsx';
import { SettingsRowContent } from '../../../orvy_design/rows/settings_row.tsx';
import { colors } from '../../../orvy_design/theme/colors.ts';

/**
 * Circle and icon share one size, so the title doesn't move when the tone changes.
 */
const ICON_SIZE = 20;

/**
 * The keys are also the tones that the props accept, so a new entry here is at once a valid tone.
 */
const ICONS = {
  good: { image: check, color: colors.successGreen },
  warning: { image: warning, color: colors.warningAmber },
} as const;

interface SimklStatusLineProps {
  readonly tone: 'busy' | keyof typeof ICONS;
  readonly title: string;
  readonly subtitle?: string;
}

/** How the link stands, in one line that nobody presses. */
export function SimklStatusLine({ tone, title, subtitle }: SimklStatusLineProps) {
  const leading =
    tone === 'busy' ? (
      <ProgressCircle size={ICON_SIZE} />
    ) : (
      <span style={{ display: 'flex', color: ICONS[tone].color }}>
        <Icon image={ICONS[tone].image} size={ICON_SIZE} />
      </span>
    );
  return (
    <div role="status">
      <SettingsRowContent leading={leading} title={title} subtitle={subtitle} />
    </div>
  );
}
