/*
 * Sets the loaders, spinners, circle and bar below each other for comparison, with fixed values
 * and no state.
 */
import { Column, Row } from '../../workbench/layout.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { BrandLoader } from './brand_loader.tsx';
import { BrandLoaderSize } from './brand_loader_size.ts';
import { DotSpinner } from './dot_spinner.tsx';
import { ProgressCircle } from './progress_circle.tsx';
import { SlimProgressBar } from './slim_progress_bar.tsx';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Loaders and progress',
    // The rows come from the enumeration's values, so a size added there shows up here in both
    // tones. The circle gets no value and therefore turns, while the bar stands at 40%.
    render: () => (
      <Column>
        {BrandLoaderSize.values.map((size) => (
          <Row key={size}>
            <BrandLoader size={size} />
            <BrandLoader size={size} tone="mono" />
          </Row>
        ))}
        <Row>
          <DotSpinner size={18} color="#ef1b2d" />
          <DotSpinner size={16} color="#f5f5f5" />
          <DotSpinner size={64} color="#f5f5f5" />
          <ProgressCircle size={18} />
        </Row>
        <SlimProgressBar value={0.4} />
      </Column>
    ),
  },
];
