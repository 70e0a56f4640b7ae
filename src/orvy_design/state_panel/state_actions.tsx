/*
 * Lays out the buttons of a state panel, the primary one first. `StateActions` picks one of three
 * renderers by density and layout and hands each action to it, so callers describe an action once
 * and never choose a control. What the plain and overlay renderers don't read, such as the region
 * and the priority, matters only to the TV one.
 */
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { FilledButton, OutlinedButton, TextButton } from '../controls/button.tsx';
import { Icon } from '../icons/icon.tsx';
import { radii } from '../theme/app_theme.ts';
import styles from './state_actions.module.css';
import type { OrvyStateDensity } from './state_choices.ts';

export interface OrvyStateAction {
  readonly label: string;
  /** The action is disabled without it. */
  readonly onPressed?: (() => void) | undefined;
  readonly icon?: string;
  /**
   * Goes before `focusId` as the React key, which has to differ among the secondary actions of a
   * panel.
   */
  readonly key?: string;
  /** Names the action for the remote's focus, like "player:retry". */
  readonly focusId: string;
  /**
   * 100 when left out.
   */
  readonly autofocusPriority?: number;
  /** Whether a remote's focus goes there at once; on a panel that fills its page it does. */
  readonly autofocus?: boolean;
  readonly focusRegion?: string;
}

export function StateActions(props: {
  primary: OrvyStateAction | undefined;
  secondary: readonly OrvyStateAction[];
  density: OrvyStateDensity;
}) {
  const { primary, secondary, density } = props;
  const isTv = useIsTvLayout();
  // With no action there is no row at all, so its styles can't take up room in the panel.
  if (!primary && secondary.length === 0) return null;
  // The overlay is decided first, so it keeps its own buttons on a TV too.
  const Action = density === 'overlay' ? OverlayAction : isTv ? TvAction : PlainAction;
  // Only the primary action is given `autofocus`. An explicit false holds on a page as well, since
  // `??` falls back for null and undefined alone.
  return (
    <div className={`${styles.actions} ${styles[density]}`}>
      {primary && (
        <Action
          key={primary.key ?? primary.focusId}
          action={primary}
          isPrimary
          autofocus={primary.autofocus ?? density === 'page'}
        />
      )}
      {secondary.map((action) => (
        <Action key={action.key ?? action.focusId} action={action} />
      ))}
    </div>
  );
}

interface ActionProps {
  readonly action: OrvyStateAction;
  readonly isPrimary?: boolean;
  /** Where a remote leads the focus. */
  readonly autofocus?: boolean;
}

function PlainAction({ action, isPrimary }: ActionProps) {
  const Button = isPrimary ? FilledButton : OutlinedButton;
  return (
    <Button icon={action.icon} onPressed={action.onPressed}>
      {action.label}
    </Button>
  );
}

function OverlayAction({ action, isPrimary }: ActionProps) {
  const Button = isPrimary ? FilledButton : TextButton;
  return <Button onPressed={action.onPressed}>{action.label}</Button>;
}

/**
 * An action without `onPressed` can still take the focus: it is marked as disabled for the styles,
 * and selecting it has nothing to call.
 */
function TvAction({ action, isPrimary = false, autofocus }: ActionProps) {
  return (
    <TvFocusable
      region={action.focusRegion ?? 'tv-page'}
      isEntryPoint
      priority={action.autofocusPriority ?? 100}
      autofocus={autofocus}
      label={action.focusId}
      borderRadius={radii.pill}
      onSelect={action.onPressed}
    >
      <span className={styles.pill} data-primary={isPrimary} data-disabled={!action.onPressed}>
        {action.icon && <Icon image={action.icon} size={20} />}
        {action.label}
      </span>
    </TvFocusable>
  );
}
