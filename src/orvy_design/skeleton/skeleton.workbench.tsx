import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { HomeLoadingSkeleton } from './home_loading_skeleton.tsx';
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
    name: 'Home loading skeleton',
    render: () => <HomeLoadingSkeleton />,
  },
];
