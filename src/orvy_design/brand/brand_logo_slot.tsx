/*
 * Draws either the brand's artwork or a loader in one box of fixed height, and crossfades between
 * them as the shell settings turn busy or idle. The settings come from context, so a header passes
 * only mode, tone and size. The same settings give the tooltip around the box its text, one line
 * for each task.
 */
import { AnimatePresence, motion } from 'motion/react';
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { curves } from '../../platform/animation/curves.ts';
import { Tooltip } from '../controls/tooltip.tsx';
import { BrandLoader } from '../progress/brand_loader.tsx';
import type { BrandLoaderSize } from '../progress/brand_loader_size.ts';
import { useShellSettings } from '../shells/shell_settings_scope.tsx';
import styles from './brand_logo_slot.module.css';
import { BrandMark } from './brand_mark.tsx';
import { BrandTitle, TITLE_RATIO } from './brand_title.tsx';
import type { BrandTone } from './brand_tone.ts';

export const BrandLogoMode = enumeration('BrandLogoMode', ['icon', 'wordmark']);
/**
 * Type and value share a name, so one import serves both; the type follows from the list above.
 */
export type BrandLogoMode = ValueOf<typeof BrandLogoMode>;

/**
 * Motion counts in seconds, while the tooltip's delay below is in milliseconds.
 */
const SWITCH_S = 0.24;
const TOOLTIP_DELAY_MS = 350;

const away = { opacity: 0, scale: 0.92 };
const there = { opacity: 1, scale: 1, transition: { duration: SWITCH_S, ease: curves.standard } };
/**
 * An exit needs a transition of its own: `away` alone carries none, and `there` only rules the way
 * in.
 */
const leaving = { ...away, transition: { duration: SWITCH_S, ease: curves.exit } };

interface BrandLogoSlotProps {
  readonly mode: BrandLogoMode;
  readonly tone: BrandTone;
  /** Its height, in logical pixels. */
  readonly size: number;
}

/** The brand's place in a header. While the app works in the background, a loader takes it. */
export function BrandLogoSlot({ mode, tone, size }: BrandLogoSlotProps) {
  const { isBusy, taskLabels } = useShellSettings();
  const isWordmark = mode === 'wordmark';
  // Serves as key, test id and class name. Only a change of this word starts a crossfade; new task
  // labels while busy leave the loader running.
  const content = isBusy ? 'loader' : 'logo';
  return (
    <Tooltip text={tooltipOf(taskLabels)} delayMs={TOOLTIP_DELAY_MS}>
      <div
        className={styles.slot}
        style={{ height: size, width: isWordmark ? size * TITLE_RATIO : undefined }}
      >
        <AnimatePresence initial={false}>
          <motion.div
            key={content}
            data-testid={`brand-logo-slot:${content}`}
            className={styles[content]}
            initial={away}
            animate={there}
            exit={leaving}
          >
            {isBusy && (
              <BrandLoader tone={tone === 'mono' ? 'mono' : 'color'} size={loaderSizeFor(size)} />
            )}
            {!isBusy && isWordmark && <BrandTitle height={size} tone={tone} />}
            {!isBusy && !isWordmark && <BrandMark size={size} tone={tone} />}
          </motion.div>
        </AnimatePresence>
      </div>
    </Tooltip>
  );
}

/**
 * No labels give an empty text, one label stands as it is, and from two on each gets a bullet and
 * a line: ['A', 'B'] becomes '• A\n• B'.
 */
function tooltipOf(labels: readonly string[]): string {
  return labels.length > 1 ? labels.map((label) => `• ${label}`).join('\n') : (labels[0] ?? '');
}

/**
 * Picks the loader by upper bounds that are inclusive: 16 gives 'xs', 18 gives 'sm', 36 gives 'lg'
 * and 37 gives 'xl'. The checks must stay in rising order, as the first that fits wins.
 */
function loaderSizeFor(slotSize: number): BrandLoaderSize {
  if (slotSize <= 16) return 'xs';
  if (slotSize <= 20) return 'sm';
  if (slotSize <= 24) return 'md';
  return slotSize <= 36 ? 'lg' : 'xl';
}
