import { provider } from '../../platform/providers/providers.ts';
import { buildSettings } from '../environment/build_settings.ts';

/** Where hits go. Builds that name no measurement server measure nothing. */
export const audienceEndpointProvider = provider<string | undefined>(() =>
  endpointOn(buildSettings.audienceServer),
);

function endpointOn(server: string): string | undefined {
  const address = server.trim().replace(/\/+$/, '');
  return address === '' ? undefined : `${address}/matomo.php`;
}
