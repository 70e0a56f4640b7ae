/*
 * Chooses the layout of a title by the surface the app runs on and passes its props on unchanged,
 * so the three views share one contract.
 */
import type { ReactNode } from 'react';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { DesktopDetailsView } from './desktop/desktop_details_view.tsx';
import type { DetailsModel } from './details_model.ts';
import { MobileDetailsView } from './phone/mobile_details_view.tsx';
import { TvDetailsView } from './tv/tv_details_view.tsx';

export interface DetailsViewProps {
  readonly model: DetailsModel;
  /** Of a series. */
  readonly episodes?: ReactNode;
}

/** A title that is known, as its surface shows it. */
export function DetailsView(props: DetailsViewProps) {
  const surface = useProvider(appSurfaceProvider);
  if (surface === 'tv') return <TvDetailsView {...props} />;
  // What is neither 'tv' nor 'desktop' gets the phone layout, so a further surface would land
  // there too.
  return surface === 'desktop' ? (
    <DesktopDetailsView {...props} />
  ) : (
    <MobileDetailsView {...props} />
  );
}
