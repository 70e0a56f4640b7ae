/*
 * Wraps a view in what it needs around it, from the outside in: providers, a surface, a box as
 * large as the window, and a router. The language is set through an override, ahead of those of
 * the caller.
 */
import type { ReactNode } from 'react';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import {
  type Override,
  overrideValue,
  ProviderContainer,
} from '../../platform/providers/providers.ts';
import { ProviderScope } from '../../platform/providers/react.tsx';
import { InRouter } from '../../workbench/in_router.tsx';
import { OnSurface } from '../../workbench/on_surface.tsx';

interface PageOptions {
  readonly surface: AppSurface;
  readonly language?: OrvyLocale;
  readonly overrides?: readonly Override[];
}

/** The view on a page of the app, as it is on that surface. */
export function onPage(view: ReactNode, { surface, language = 'en', overrides = [] }: PageOptions) {
  // Each call makes its own container, so state held in one page's providers doesn't reach
  // another's.
  const container = new ProviderContainer({
    overrides: [overrideValue(appLocaleProvider, language), ...overrides],
  });
  // The fixed box gives the view a definite height, against which heights in percent can be
  // resolved.
  return (
    <ProviderScope container={container}>
      <OnSurface surface={surface}>
        <div style={{ position: 'fixed', inset: 0 }}>
          <InRouter>{view}</InRouter>
        </div>
      </OnSurface>
    </ProviderScope>
  );
}
