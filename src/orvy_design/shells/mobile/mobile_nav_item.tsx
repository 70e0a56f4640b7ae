/*
 * Draws one tab of the phone's bar, with a short bump of its icons when it becomes selected. The
 * selection comes from the parent: a tap only reports itself, and the bump follows once
 * `isSelected` turns true, whatever caused that.
 */
import { useLayoutEffect, useRef } from 'react';
import { curves } from '../../../platform/animation/curves.ts';
import { prefersReducedMotion } from '../../../platform/animation/reduced_motion.ts';
import { playHaptic } from '../../../platform/haptics/play_haptic.ts';
import { PressScaleSurface } from '../../controls/press_scale_surface.tsx';
import { FocusHighlightFrame } from '../../focus/focus_highlight_frame.tsx';
import { Icon } from '../../icons/icon.tsx';
import styles from './mobile_nav_item.module.css';

const ICON_SIZE = 18;
const CORNER_RADIUS = 28;
const BUMP_MS = 320;

const easing = `cubic-bezier(${curves.standard.join(', ')})`;
/**
 * Grows to 1.12 at 0.4 of the 320 ms, so after 128 ms, and shrinks back for the rest. Each easing
 * holds from its own keyframe to the next.
 */
const bump: Keyframe[] = [{ scale: 1, easing }, { scale: 1.12, offset: 0.4, easing }, { scale: 1 }];

interface MobileNavItemProps {
  readonly label: string;
  readonly icon: string;
  readonly selectedIcon?: string | undefined;
  readonly isSelected: boolean;
  readonly onTap: () => void;
  readonly testId?: string;
}

export function MobileNavItem(props: MobileNavItemProps) {
  // Without a selected icon, both layers show the same image.
  const { label, icon, selectedIcon = icon, isSelected, onTap } = props;
  const icons = useRef<HTMLSpanElement>(null);
  // Starts with the first value, so a tab that is already selected when it mounts doesn't bump.
  const wasSelected = useRef(isSelected);
  useLayoutEffect(() => {
    const isNew = isSelected && !wasSelected.current;
    // Updated even when motion is reduced, so that the next change is judged against the right
    // state.
    wasSelected.current = isSelected;
    if (isNew && !prefersReducedMotion()) icons.current?.animate(bump, BUMP_MS);
  }, [isSelected]);

  return (
    <PressScaleSurface
      isFocusable
      isCurrent={isSelected}
      label={label}
      testId={props.testId}
      onTap={() => {
        // Tapping the open tab again gives no haptic, but the parent still hears of it.
        if (!isSelected) playHaptic('selectionClick');
        onTap();
      }}
    >
      {(isFocused) => (
        // The bar cuts off what lies around its items.
        <FocusHighlightFrame isHighlighted={isFocused} cornerRadius={CORNER_RADIUS} isInside>
          <div className={styles.item} data-selected={isSelected}>
            <span ref={icons} className={styles.icons}>
              <Icon image={icon} size={ICON_SIZE} />
              <Icon image={selectedIcon} size={ICON_SIZE} className={styles.selectedIcon} />
            </span>
            <span className={styles.label}>{label}</span>
          </div>
        </FocusHighlightFrame>
      )}
    </PressScaleSurface>
  );
}
