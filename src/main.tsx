/*
 * Starts the app: it prepares console and error handling, connects to the host, fills the provider
 * container, and renders the React tree once startApp calls back. The same container serves the
 * startup code, the window listeners and the components, so they all share one set of state.
 */
import { createRoot } from 'react-dom/client';
import { connections } from './app/connections.ts';
import { AppRoot } from './app/root/app_root.tsx';
import { AppRootState } from './app/root/app_root_state.ts';
import { listenToPresses } from './app/root/listen_to_presses.ts';
import { listenToReturn } from './app/root/listen_to_return.ts';
import { rootContentProvider } from './app/root/root_content.ts';
import { installErrorHooks, reactErrorHooks } from './app/startup/error_hooks.ts';
import { startApp } from './app/startup/start_app.ts';
import { hostProvider } from './core/environment/host_provider.ts';
import { pressesProvider } from './core/environment/presses.ts';
import { surfaceDetectionProvider } from './core/environment/surface_detection.ts';
import { ProviderFailureObserver } from './core/reporting/provider_failure_observer.ts';
import { redactConsole } from './core/reporting/redact_console.ts';
import { connectHost } from './platform/host_connection/connect_host.ts';
import { overrideValue, ProviderContainer } from './platform/providers/providers.ts';
import { ProviderScope } from './platform/providers/react.tsx';

// Stands before everything else that runs in this module, so that output from the steps below
// already passes through it.
redactConsole();
installErrorHooks(window);

const connection = connectHost();
/**
 * The host has to be connected first, because its value is put into the container here and
 * providers may read it from then on.
 */
const providers = new ProviderContainer({
  overrides: [overrideValue(hostProvider, connection.host), ...connections],
  onFailure: ProviderFailureObserver,
});

// Asked before all else, so that the first picture is the right one.
void providers.read(rootContentProvider);
void providers.read(surfaceDetectionProvider);

// The root state is started before the listeners are attached and the tree is rendered, as the
// listener for returning calls into it.
await startApp(providers, () => {
  const root = new AppRootState(providers);
  root.start();
  listenToReturn(window, () => void root.onLifecycleChanged('resumed'));
  listenToPresses(window, () => providers.read(pressesProvider).send());
  createRoot(document.getElementById('root')!, reactErrorHooks).render(
    <ProviderScope container={providers}>
      <AppRoot connection={connection} />
    </ProviderScope>,
  );
});
