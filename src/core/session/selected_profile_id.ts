import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';

/** The profile in use on this device; none until one is selected. */
export class SelectedProfileIdNotifier extends Notifier<string | undefined> {
  build(): string | undefined {
    return undefined;
  }

  select(profileId: string | undefined): void {
    this.state = profileId;
  }
}

export const selectedProfileIdProvider = notifierProvider(SelectedProfileIdNotifier);
