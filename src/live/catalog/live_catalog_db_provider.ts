import { hostProvider } from '../../core/environment/host_provider.ts';
import { applicationSupportPathProvider } from '../../core/storage/application_support_path.ts';
import { provider } from '../../platform/providers/providers.ts';
import { LiveCatalogDb } from './live_catalog_db.ts';

/** The app's own handle; jobs open the file themselves. */
export const liveCatalogDbProvider = provider(
  (ref) =>
    new LiveCatalogDb({
      host: ref.watch(hostProvider),
      supportPath: ref.watch(applicationSupportPathProvider),
    }),
);
