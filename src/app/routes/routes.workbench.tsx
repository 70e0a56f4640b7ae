/*
 * Lists the app's pages as workbench items, each with a name and a render function. Some items
 * draw one component directly, while the welcome and home items go through Pages, which shows a
 * whole router inside a provider container of its own. That container replaces the host, the
 * active profile and the detected surface, so the routers read the workbench's choices in place of
 * real ones.
 */
import { type ReactNode, useState } from 'react';
import { activeProfileProvider } from '../../account/profiles/profile_session.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { surfaceDetectionProvider } from '../../core/environment/surface_detection.ts';
import { NavigatorView } from '../../platform/navigator/navigator_view.tsx';
import type { Router } from '../../platform/navigator/router.ts';
import {
  asyncProvider,
  override,
  overrideValue,
  type Provider,
  ProviderContainer,
} from '../../platform/providers/providers.ts';
import { ProviderScope } from '../../platform/providers/react.tsx';
import { LegalAcceptanceStep } from '../../screens/onboarding/legal_acceptance_step.tsx';
import type { WorkbenchItem, WorkbenchSurroundings } from '../../workbench/workbench_item.ts';
import { FullScreenLoader } from '../root/boot/full_screen_loader.tsx';
import { SettingsLoadErrorPage } from '../root/boot/settings_load_error_page.tsx';
import { appRouterProvider } from './app_router.tsx';
import { onboardingRouterProvider } from './onboarding_router.tsx';
import { PageGuard } from './page_frame/page_guard.tsx';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Page: terms',
    // Accepting resolves at once and changes nothing, so the step stays on show however often it
    // is pressed.
    render: ({ surface }) => (
      <LegalAcceptanceStep surface={surface} onAccept={async () => undefined} />
    ),
  },
  {
    name: 'Page: welcome',
    render: (surroundings) => <Pages of={onboardingRouterProvider} {...surroundings} />,
  },
  {
    name: 'Page: home and all others',
    render: (surroundings) => <Pages of={appRouterProvider} {...surroundings} />,
  },
  {
    name: 'Page: settings that cannot be loaded',
    render: () => <SettingsLoadErrorPage errorText="The preferences can't be read: EIO" />,
  },
  {
    name: 'Page: one that fails',
    render: () => (
      <PageGuard>
        <Failing />
      </PageGuard>
    ),
  },
  { name: 'Page: loader', render: () => <FullScreenLoader /> },
];

const anna = { id: 'anna', name: 'Anna', avatarKey: '', isProtected: false, isDefault: true };

interface PagesProps extends WorkbenchSurroundings {
  readonly of: Provider<Router>;
}

/** The pages as Anna has them on the chosen surface. */
function Pages({ of, host, surface }: PagesProps) {
  // The initializer runs once per mount, so the container and what its providers hold survive
  // re-renders. The other side of this is that a new host or surface in the props has no effect
  // until Pages is mounted anew.
  const [container] = useState(
    () =>
      new ProviderContainer({
        overrides: [
          overrideValue(hostProvider, host),
          overrideValue(activeProfileProvider, anna),
          override(
            surfaceDetectionProvider,
            asyncProvider(() => surface),
          ),
        ],
      }),
  );
  return (
    <ProviderScope container={container}>
      <NavigatorView router={container.read(of)} />
    </ProviderScope>
  );
}

/**
 * The throw has to happen in a child's render for PageGuard to be around it. The stated return
 * type is needed too: without it TypeScript infers void, which JSX refuses.
 */
function Failing(): ReactNode {
  throw new Error('Meant to fail');
}
