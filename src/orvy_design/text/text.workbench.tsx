/*
 * Offers two workbench entries: one shows four text components with the same texts at the same
 * widths, the other shows outlined numbers on a gradient. The shared grid takes a function from
 * text to element, so a further component needs just one more line.
 */
import type { ReactNode } from 'react';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { ClampedText } from './clamped_text.tsx';
import { OrphanFreeText } from './orphan_free_text.tsx';
import { OutlinedNumberText } from './outlined_number_text.tsx';
import { SmartTitleText } from './smart_title_text.tsx';
import { TruncatedFitText } from './truncated_fit_text.tsx';

/**
 * They differ in where they can be cut: at separators, between words, nowhere in a single long
 * word, or between emoji that are joined from several characters. Each serves as a React key, so
 * none may appear twice.
 */
const TEXTS = [
  'Short title',
  'The Adventures of the Lighthouse Keeper - Part Two | HD',
  'FR | Le Voyage - Saison 3 - Episode 12 : Une nuit sans fin au bord de la mer · VOSTFR',
  'Donaudampfschifffahrtsgesellschaftskapitän',
  'Family film night 👨‍👩‍👧‍👦👨‍👩‍👧‍👦👨‍👩‍👧‍👦👨‍👩‍👧‍👦👨‍👩‍👧‍👦👨‍👩‍👧‍👦👨‍👩‍👧‍👦👨‍👩‍👧‍👦👨‍👩‍👧‍👦👨‍👩‍👧‍👦 with everybody',
];
const WIDTHS = [120, 200, 320];

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Texts that fit',
    render: () => (
      <div style={{ display: 'grid', gap: 16, padding: 16 }}>
        <Samples show={(text) => <SmartTitleText text={text} hasTooltip />} />
        <Samples show={(text) => <TruncatedFitText text={text} />} />
        <Samples show={(text) => <OrphanFreeText text={text} />} />
        <Samples show={(text) => <ClampedText text={text} maxLines={2} />} />
      </div>
    ),
  },
  {
    name: 'Outlined number',
    // The colours are partly transparent, about 90% and 42% opaque, and the gradient makes it
    // visible whether the digits are really hollow.
    render: () => (
      <div
        style={{
          display: 'flex',
          gap: 24,
          padding: 24,
          font: '900 120px/1 "Schibsted Grotesk Variable"',
          background: 'linear-gradient(90deg, #20304a, #5a2030)',
        }}
      >
        <OutlinedNumberText text="8" color="#ffffffe6" />
        <OutlinedNumberText text="10" color="#ffffff6b" />
      </div>
    ),
  },
];

/**
 * One column for each width, with all texts below each other; the columns wrap when the page is
 * too narrow.
 */
function Samples(props: { show: (text: string) => ReactNode }) {
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', gap: 16 }}>
      {WIDTHS.map((width) => (
        <div key={width} style={{ display: 'grid', gap: 8, width, outline: '1px solid #ffffff22' }}>
          {TEXTS.map((text) => (
            <div key={text}>{props.show(text)}</div>
          ))}
        </div>
      ))}
    </div>
  );
}
