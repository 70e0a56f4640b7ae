import type { ReactNode } from 'react';
import { ThemeScope } from '../../orvy_design/theme/theme_scope.tsx';
import { NavigatorView } from '../../platform/navigator/navigator_view.tsx';
import type { Router } from '../../platform/navigator/router.ts';
import type { Provider } from '../../platform/providers/providers.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { LegalAcceptanceStep } from '../../screens/onboarding/legal_acceptance_step.tsx';
import { TvFocusScope } from '../../tv_focus/scope/tv_focus_scope.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { appRouterProvider } from './app_router.tsx';
import { FullScreenLoader } from './full_screen_loader.tsx';
import { onboardingRouterProvider } from './onboarding_router.tsx';
import { PageGuard } from './page_frame/page_guard.tsx';
import { SettingsLoadErrorPage } from './settings_load_error_page.tsx';

export const items: readonly WorkbenchItem[] = [
  item('Page: terms', (surface) => (
    <LegalAcceptanceStep surface={surface} onAccept={async () => undefined} />
  )),
  item('Page: welcome', () => <Pages of={onboardingRouterProvider} />),
  item('Page: home and all others', () => <Pages of={appRouterProvider} />),
  item('Page: settings that cannot be loaded', () => (
    <SettingsLoadErrorPage errorText="The preferences can't be read: EIO" />
  )),
  item('Page: one that fails', () => (
    <PageGuard>
      <Failing />
    </PageGuard>
  )),
  item('Page: loader', () => <FullScreenLoader />),
];

function item(
  name: string,
  draw: (surface: Parameters<WorkbenchItem['render']>[0]['surface']) => ReactNode,
): WorkbenchItem {
  return {
    name,
    render: ({ surface }) => (
      <ThemeScope isTvLayout={surface === 'tv'}>
        <TvFocusScope isTv={surface === 'tv'}>{draw(surface)}</TvFocusScope>
      </ThemeScope>
    ),
  };
}

function Pages({ of }: { of: Provider<Router> }) {
  return <NavigatorView router={useProvider(of)} />;
}

function Failing(): ReactNode {
  throw new Error('Meant to fail');
}
