import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { GradientScrim } from '../backdrop/gradient_scrim.tsx';
import { SkeletonBox } from './skeleton_box.tsx';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Skeleton boxes',
    render: () => (
      <div style={{ display: 'flex', flexWrap: 'wrap', gap: 16, padding: 24 }}>
        <SkeletonBox width={72} height={72} shape="circle" />
        <SkeletonBox width={300} height={169} cornerRadius={14} />
        <SkeletonBox width={300} height={169} cornerRadius={14} />
        <SkeletonBox width={230} height={52} cornerRadius={999} />
      </div>
    ),
  },
  {
    name: 'Gradient scrim',
    render: () => (
      <div style={{ position: 'relative', height: '100%', background: '#5a7' }}>
        <GradientScrim
          gradients={[
            'linear-gradient(90deg, #000c, #0000)',
            'radial-gradient(circle 80cqmin at 50% 100%, #d90416, #d9041600)',
          ]}
        />
      </div>
    ),
  },
];
