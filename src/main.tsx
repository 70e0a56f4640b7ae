import { createRoot } from 'react-dom/client';
import { hostProvider } from './app/environment/host_provider.ts';
import { ProviderFailureObserver } from './app/reporting/provider_failure_observer.ts';
import { redactConsole } from './app/reporting/redact_console.ts';
import { installErrorHooks, reactErrorHooks } from './app/startup/error_hooks.ts';
import { startApp } from './app/startup/start_app.ts';
import { connectHost } from './platform/host_connection/connect_host.ts';
import { override, provider, ProviderContainer } from './platform/providers/providers.ts';
import { ProviderScope } from './platform/providers/react.tsx';

redactConsole();
installErrorHooks(window);

const { host } = connectHost();
const providers = new ProviderContainer({
  overrides: [
    override(
      hostProvider,
      provider(() => host),
    ),
  ],
  onFailure: ProviderFailureObserver,
});

await startApp(providers, () => {
  createRoot(document.getElementById('root')!, reactErrorHooks).render(
    <ProviderScope container={providers}>
      <h1 style={{ color: 'white', textAlign: 'center' }}>Orvy</h1>
    </ProviderScope>,
  );
});
