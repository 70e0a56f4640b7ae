import { BrandLoader } from '../../orvy_design/components/brand_loader.tsx';

export function FullScreenLoader() {
  return (
    <div
      style={{
        display: 'grid',
        placeItems: 'center',
        height: '100%',
        background: 'var(--page-base)',
      }}
    >
      <BrandLoader size="xl" />
    </div>
  );
}
