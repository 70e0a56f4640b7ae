import type { Layers } from '../../platform/navigator/router.ts';
import { provider } from '../../platform/providers/providers.ts';
import type { PlayerInputs } from '../scaffold/player_inputs.ts';

type LiveChannelLists = Pick<PlayerInputs, 'livePicker' | 'dockedLivePanelBuilder'>;

/** The lists of channels over the picture, and on phones and tablets beside it; handed in from the live screens. */
export const liveChannelListsProvider = provider<(layers: Layers) => LiveChannelLists>(
  () => () => ({}),
);
