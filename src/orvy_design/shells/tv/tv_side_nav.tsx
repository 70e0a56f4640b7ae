/*
 * Draws the TV's side rail and animates it between icons alone and icons with names. One
 * controller runs between 0 and 1 as the rail gains or loses the focus; its progress goes through
 * three curves into CSS variables on the rail's element, which the styles and the passed content
 * can follow. The variables are written straight to the element, so a running animation needs no
 * React render per frame.
 */
import { useTransform } from 'motion/react';
import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
import { type Curve, cubic, curves, interval } from '../../../platform/animation/curves.ts';
import { useAnimationController } from '../../../platform/animation/use_animation.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import { BrandLogo } from '../../brand/brand_logo.tsx';
import { Icon } from '../../icons/icon.tsx';
import styles from './tv_side_nav.module.css';

export interface TvNavItem {
  /**
   * Also names the focus target, with "rail:" in front, which keeps it apart from the labels of
   * the pages.
   */
  readonly label: string;
  /**
   * Serves as the React key too, so two destinations must not share an icon.
   */
  readonly icon: string;
  readonly isSelected: boolean;
  readonly onSelect: () => void;
}

/** What the rail shows. All of it can follow `--rail-expansion`, from 0 to 1. */
export interface RailContent {
  readonly destinations: readonly TvNavItem[];
  /** Near its end. */
  readonly foot?: ReactNode;
  readonly profileElement?: ReactNode;
  /**
   * Appears only together with a profile element; a name alone is not drawn.
   */
  readonly profileName?: string;
}

interface TvSideNavProps extends RailContent {
  readonly isExpanded: boolean;
}

/** Id of the element around the profile's picture, for who makes a picture file of it. */
export const railProfileAvatarKey = 'orvy-tv-rail-profile';

const expands = cubic(0.4, 0, 0.2, 1);
/**
 * Opacity and arrival get stretches of equal length, but the arrival is set 0.05 earlier, at 0.15
 * instead of 0.2.
 */
const labelAppears = interval(0.2, 0.7, cubic(...curves.easeOut));
const labelArrives = interval(0.15, 0.65, cubic(...curves.standard));

/** How far each part has come when the rail's animation has come so far. */
const parts: Readonly<Record<string, Curve>> = {
  '--rail-expansion': expands,
  '--label-opacity': labelAppears,
  '--label-arrival': labelArrives,
};

/** The rail at a TV's left: icons, and their names while it has the focus. */
export function TvSideNav(props: TvSideNavProps) {
  const { destinations, isExpanded, foot, profileElement, profileName } = props;
  const rail = useRef<HTMLElement>(null);
  // Starts at the end that fits the first render, so a rail that mounts expanded does not open
  // from narrow. Widening takes 320 ms, narrowing 260.
  const controller = useAnimationController(
    { durationMs: 320, reverseDurationMs: 260 },
    isExpanded ? 1 : 0,
  );
  // Uses the same curve as --rail-expansion, so that the logo keeps step with the rail.
  const expansion = useTransform(controller.value, expands);
  useEffect(() => {
    if (isExpanded) controller.forward();
    else controller.reverse();
  }, [controller, isExpanded]);
  // A layout effect sets the variables before the browser paints; a plain effect could let a first
  // frame appear without them.
  useLayoutEffect(() => {
    const draw = (progress: number) => {
      for (const [name, curve] of Object.entries(parts)) {
        rail.current?.style.setProperty(name, String(curve(progress)));
      }
    };
    // The subscription reports later changes alone, so the present value has to be drawn by hand.
    draw(controller.value.get());
    // Returns the function that unsubscribes, which React calls as the cleanup.
    return controller.value.on('change', draw);
  }, [controller]);

  return (
    <nav ref={rail} className={styles.rail}>
      <div className={styles.logo}>
        <BrandLogo expansion={expansion} />
      </div>
      {destinations.map((destination) => (
        <Destination key={destination.icon} {...destination} />
      ))}
      <div className={styles.foot}>{foot}</div>
      {profileElement && (
        <div className={styles.profile}>
          <div id={railProfileAvatarKey}>{profileElement}</div>
          {profileName && <span className={styles.profileName}>{profileName}</span>}
        </div>
      )}
    </nav>
  );
}

/**
 * The selected destination gets priority 100 and the others 0, so a remote that comes from the
 * page enters the rail at the open page's icon, wherever the focus was on the page.
 */
function Destination({ label, icon, isSelected, onSelect }: TvNavItem) {
  return (
    <TvFocusable
      region="tv-rail"
      label={`rail:${label}`}
      isEntryPoint
      priority={isSelected ? 100 : 0}
      borderRadius={22}
      onSelect={onSelect}
    >
      <div className={styles.destination} aria-current={isSelected ? 'page' : undefined}>
        <Icon image={icon} className={styles.icon} />
        <span className={styles.label}>{label}</span>
      </div>
    </TvFocusable>
  );
}
