import type { ReactNode } from 'react';
import { Icon } from '../icons/icon.tsx';
import { useAvailableHeight } from '../layout/use_available_height.ts';
import styles from './orvy_state_panel.module.css';
import { StateActions, type OrvyStateAction } from './state_actions.tsx';
import type { OrvyStateDensity, OrvyStateTone } from './state_choices.ts';
import { StateDetailsBlock } from './state_details_block.tsx';

interface PanelContent {
  readonly icon: string;
  readonly message?: string;
  readonly hint?: string;
  /** Technical details, which open on demand. */
  readonly details?: string;
  readonly detailsLabel?: string;
  readonly primaryAction?: OrvyStateAction;
  readonly secondaryActions?: readonly OrvyStateAction[];
  readonly tone: OrvyStateTone;
}

/** Only a banner may do without a title. */
export type OrvyStatePanelProps = PanelContent &
  (
    | { readonly density: OrvyStateDensity; readonly title: string }
    | { readonly density: 'banner'; readonly title?: string }
  );

/** Densities that fill the height they are given, and the height below which they get smaller. */
const ROOMY_FROM: Partial<Record<OrvyStateDensity, number>> = {
  page: 620,
  compact: 220,
  overlay: 260,
};

/** In logical pixels; the second one where there is little room. */
const ICON_SIZES: Record<Exclude<OrvyStateDensity, 'overlay'>, readonly [number, number]> = {
  page: [34, 26],
  sliver: [34, 34],
  section: [24, 24],
  compact: [26, 22],
  banner: [16, 16],
};

/** Says that there is nothing to show, that something failed, or what to do next. */
export function OrvyStatePanel(props: OrvyStatePanelProps) {
  const roomyFrom = ROOMY_FROM[props.density];
  if (roomyFrom === undefined) {
    const panel = <Panel {...props} isSmall={false} />;
    return props.density === 'sliver' ? <div className={styles.rest}>{panel}</div> : panel;
  }
  return (
    <Centred>
      {(availableHeight) => <Panel {...props} isSmall={availableHeight < roomyFrom} />}
    </Centred>
  );
}

function Panel(props: OrvyStatePanelProps & { isSmall: boolean }) {
  const { density, tone, isSmall, icon, title, message, primaryAction } = props;
  const isFull = density === 'page' || density === 'sliver' || density === 'section';
  const secondaryActions = density === 'compact' ? [] : (props.secondaryActions ?? []);
  return (
    <section
      className={`${styles.panel} ${styles[density]}`}
      data-tone={tone}
      data-small={isSmall}
      data-wide={Boolean(props.details || primaryAction || secondaryActions.length > 0)}
      role={tone === 'error' ? 'alert' : undefined}
    >
      {density !== 'overlay' && (
        <span className={styles.icon}>
          <Icon image={icon} size={ICON_SIZES[density][isSmall ? 1 : 0]} />
        </span>
      )}
      <div className={styles.content}>
        {title && <h2 className={styles.title}>{title}</h2>}
        {message && <p className={styles.message}>{message}</p>}
        {isFull && props.hint && <p className={styles.hint}>{props.hint}</p>}
        {isFull && props.details && (
          <div className={styles.details}>
            <StateDetailsBlock
              details={props.details}
              label={props.detailsLabel ?? 'Details'}
              isStartAligned={density !== 'page'}
            />
          </div>
        )}
        <StateActions primary={primaryAction} secondary={secondaryActions} density={density} />
      </div>
    </section>
  );
}

/** In the middle of the height there is, and scrolling when that is too little. */
function Centred(props: { children: (availableHeight: number) => ReactNode }) {
  const [ruler, availableHeight] = useAvailableHeight();
  return (
    <div className={styles.room}>
      <div ref={ruler} className={styles.ruler} />
      <div className={styles.centre}>{props.children(availableHeight)}</div>
    </div>
  );
}
