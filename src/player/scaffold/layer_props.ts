import type { PlayerInputs } from './player_inputs.ts';
import type { PlayerScaffoldState } from './player_scaffold_state.ts';

/** What all that lies over the picture is drawn from. */
export interface LayerProps {
  readonly player: PlayerScaffoldState;
  readonly inputs: PlayerInputs;
}
