/*
 * Checks that the map of active sources tells its listeners of real changes alone.
 */
import { expect, test, vi } from 'vitest';
import { ProviderContainer } from '../../platform/providers/providers.ts';
import { activeSourceMapProvider } from './active_source_map.ts';

test('listeners hear of a source only when it changed', async () => {
  const providers = new ProviderContainer();
  const sources = providers.read(activeSourceMapProvider.notifier);
  const heard = vi.fn();
  providers.listen(activeSourceMapProvider, heard);
  sources.clearPlayerMainEntry();
  expect(heard).not.toHaveBeenCalled();
  sources.setPlayerMainEntry('s1');
  sources.setPlayerMainEntry('s1');
  sources.setPlayerMainEntry('');
  // Of four calls two are heard: the first clearing and the repeated 's1' change nothing.
  expect(heard.mock.calls.map(([map]) => [...(map as Map<string, string>)])).toEqual([
    [['playerMain', 's1']],
    [],
  ]);
});
