/*
 * Shows the given error text, unchanged, on the brand's backdrop.
 */
import { BrandBackdrop } from '../../orvy_design/brand/brand_backdrop.tsx';

export function SettingsLoadErrorPage({ errorText }: { errorText: string }) {
  return <BrandBackdrop>{errorText}</BrandBackdrop>;
}
