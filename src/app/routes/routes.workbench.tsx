import type { ReactNode } from 'react';
import { NavigatorView } from '../../platform/navigator/navigator_view.tsx';
import type { Router } from '../../platform/navigator/router.ts';
import type { Provider } from '../../platform/providers/providers.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { LegalAcceptanceStep } from '../../screens/onboarding/legal_acceptance_step.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { FullScreenLoader } from '../root/boot/full_screen_loader.tsx';
import { SettingsLoadErrorPage } from '../root/boot/settings_load_error_page.tsx';
import { appRouterProvider } from './app_router.tsx';
import { onboardingRouterProvider } from './onboarding_router.tsx';
import { PageGuard } from './page_frame/page_guard.tsx';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Page: terms',
    render: ({ surface }) => (
      <LegalAcceptanceStep surface={surface} onAccept={async () => undefined} />
    ),
  },
  { name: 'Page: welcome', render: () => <Pages of={onboardingRouterProvider} /> },
  { name: 'Page: home and all others', render: () => <Pages of={appRouterProvider} /> },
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

function Pages({ of }: { of: Provider<Router> }) {
  return <NavigatorView router={useProvider(of)} />;
}

function Failing(): ReactNode {
  throw new Error('Meant to fail');
}
