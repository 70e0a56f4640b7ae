/*
 * Mounts a button that takes its label from useTexts, saves another language in the settings and
 * expects the label to follow without another call of render. View and test share one provider
 * container, which is how the saved setting reaches the mounted button.
 */
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { ProviderScope } from '../../platform/providers/react.tsx';
import { appSettingsProvider } from '../settings/app_settings_notifier.ts';
import { KeyValueStore, keyValueStoreProvider } from '../storage/key_value_store.ts';
import { useTexts } from './use_texts.ts';

// React warns about updates within act unless this flag is set.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('a view changes its language as soon as the user does', async () => {
  const ignore = async () => undefined;
  // Reads nothing and drops what is written, so no saved settings come in.
  const preferences = { readAll: async () => ({}), write: ignore, remove: ignore };
  const container = new ProviderContainer({
    overrides: [overrideValue(keyValueStoreProvider, new KeyValueStore(preferences))],
  });
  const element = document.createElement('div');
  const AddButton = () => <button>{useTexts().common.add}</button>;
  await act(async () =>
    createRoot(element).render(
      <ProviderScope container={container}>
        <AddButton />
      </ProviderScope>,
    ),
  );
  const settings = container.read(appSettingsProvider.notifier);
  // Going to French and then to English makes the second step a real change, whatever language
  // came first.
  for (const [localeOverride, text] of [
    ['fr', 'Ajouter'],
    ['en', 'Add'],
  ] as const) {
    await act(() => settings.save({ localeOverride }));
    expect(element.textContent).toBe(text);
  }
});
