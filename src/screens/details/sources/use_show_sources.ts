/*
 * Picks how the streams of a title are offered, by the surface: a page on a TV, a dialog on a
 * desktop, a sheet otherwise. The hook gives back one function that takes the same request for all
 * three and adds what each needs.
 */
import type { ReactNode } from 'react';
import { appSurfaceProvider } from '../../../core/environment/surface_detection.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { showSourcesDialog, showSourcesSheet, type SourcesRequest } from './show_sources.tsx';
import { showTvWhereToWatch, type TvSourcesRequest } from './tv_where_to_watch_page.tsx';

type ShowRequest = Omit<SourcesRequest, 'header'> &
  Omit<TvSourcesRequest, 'hint'> & {
    /** Shown above the streams on a phone. */
    readonly phoneHeader?: ReactNode;
  };

/** `const showSources = useShowSources()`: lets people choose a stream, in the way of their surface. */
export function useShowSources(): (request: ShowRequest) => void {
  const { candidates: texts } = useTexts();
  const router = useRouter();
  const providers = useProviders();
  // Taken out of the request here, so that neither the TV page nor the dialog receives it; the
  // sheet gets it back as its header.
  return ({ phoneHeader, ...request }) => {
    // Read at the time of the call and not while rendering, so the surface of that moment counts.
    const surface = providers.read(appSurfaceProvider);
    if (surface === 'tv') {
      void showTvWhereToWatch(router, { ...request, hint: texts.chooseSource });
    } else if (surface === 'desktop') void showSourcesDialog(router, request);
    else void showSourcesSheet(router, { ...request, header: phoneHeader });
  };
}
