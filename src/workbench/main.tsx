/*
 * Starts the workbench: gathers the examples, connects to the host and renders both. The host also
 * overrides its provider, so components that read it there and examples that receive it directly
 * use one connection.
 */
import { createRoot } from 'react-dom/client';
import { hostProvider } from '../core/environment/host_provider.ts';
import { connectHost } from '../platform/host_connection/connect_host.ts';
import { ConnectionNotice } from '../platform/host_connection/connection_notice.tsx';
import { override, provider, ProviderContainer } from '../platform/providers/providers.ts';
import { ProviderScope } from '../platform/providers/react.tsx';
import { Workbench } from './workbench.tsx';
import type { WorkbenchItem } from './workbench_item.ts';

/**
 * `eager` loads the modules with the page, so `items` can be read at once. Vite needs the pattern
 * as a literal.
 */
const files = import.meta.glob<{ items: readonly WorkbenchItem[] }>('../**/*.workbench.tsx', {
  eager: true,
});
/**
 * The order matters beyond looks: the first item is shown when the address names none.
 */
const items = Object.values(files)
  .flatMap((file) => file.items)
  .toSorted((one, other) => one.name.localeCompare(other.name));

const connection = connectHost();
const { host } = connection;
const providers = new ProviderContainer({
  overrides: [
    override(
      hostProvider,
      provider(() => host),
    ),
  ],
});

createRoot(document.getElementById('root')!).render(
  <ProviderScope container={providers}>
    <ConnectionNotice connection={connection} language="en">
      <Workbench host={host} items={items} />
    </ConnectionNotice>
  </ProviderScope>,
);
