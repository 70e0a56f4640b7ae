/*
 * Offers the setting and the removing of a channel's binding as two small objects, each handed out
 * by its own provider. Both work on the shared repository and return its promise as it is, so a
 * failure reaches whoever awaits the call.
 */
import { provider } from '../platform/providers/providers.ts';
import {
  type EpgBindingRepository,
  epgBindingRepositoryProvider,
} from './epg_binding_repository.ts';
import type { EpgChannelBinding } from './epg_channel_binding.ts';

export class SetEpgBinding {
  constructor(private readonly bindings: EpgBindingRepository) {}

  call(binding: EpgChannelBinding): Promise<void> {
    return this.bindings.setBinding(binding);
  }
}

/** Leaves the channel to the automatic matching again. */
export class RemoveEpgBinding {
  constructor(private readonly bindings: EpgBindingRepository) {}

  /**
   * The id is enough here, while setting takes the whole binding.
   */
  call(channelId: string): Promise<void> {
    return this.bindings.removeBinding(channelId);
  }
}

export const setEpgBindingProvider = provider(
  (ref) => new SetEpgBinding(ref.watch(epgBindingRepositoryProvider)),
);

export const removeEpgBindingProvider = provider(
  (ref) => new RemoveEpgBinding(ref.watch(epgBindingRepositoryProvider)),
);
