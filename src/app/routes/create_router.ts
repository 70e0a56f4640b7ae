/*
 * Builds a router whose life is tied to the provider that asks for it.
 */
import { crashReportNavigatorObservers } from '../../core/reporting/navigator_observers.ts';
import { Router, type RouterOptions } from '../../platform/navigator/router.ts';
import type { Ref } from '../../platform/providers/providers.ts';
import { unknownLocationPage } from './unknown_location_page.tsx';

/**
 * Callers can't set the error page or the observers, which are the same for all routers made here,
 * but must name a first location.
 */
interface OwnOptions extends Omit<RouterOptions, 'errorPage' | 'observers'> {
  readonly initialLocation: string;
}

/** A router that ends with its provider. */
export function createRouter(ref: Ref, options: OwnOptions): Router {
  const router = new Router({
    ...options,
    // An unknown location is given the router's own start.
    errorPage: () => unknownLocationPage(options.initialLocation),
    observers: crashReportNavigatorObservers,
  });
  ref.onDispose(() => router.dispose());
  return router;
}
