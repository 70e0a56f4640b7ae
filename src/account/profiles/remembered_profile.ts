import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { AsyncNotifier, asyncNotifierProvider } from '../../platform/providers/providers.ts';

export const RememberedProtectedProfileMode = enumeration('RememberedProtectedProfileMode', [
  'promptPin',
  'returnToSelector',
]);
export type RememberedProtectedProfileMode = ValueOf<typeof RememberedProtectedProfileMode>;

/** The profile that this device opens by itself. */
export interface RememberedProfile {
  readonly profileId?: string;
  readonly mode: RememberedProtectedProfileMode;
  /** The user wants none to be remembered. */
  readonly declined: boolean;
}

export class RememberedProfileNotifier extends AsyncNotifier<RememberedProfile> {
  build(): RememberedProfile {
    return { mode: 'promptPin', declined: false };
  }
}

export const rememberedProfileProvider = asyncNotifierProvider(RememberedProfileNotifier);
