import { BrandBackdrop } from '../../orvy_design/brand/brand_backdrop.tsx';
import { instantKind, type Page } from '../../platform/navigator/page.ts';

export function unknownLocationPage(): Page {
  return { kind: instantKind, content: <BrandBackdrop>?</BrandBackdrop> };
}
