import type { PlayerInputs } from '../scaffold/player_inputs.ts';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';
import { FailureLayer } from './failure_layer.tsx';
import { LoadingLayer } from './loading_layer.tsx';
import { VideoLayer } from './video_layer.tsx';

export interface LayerProps {
  readonly player: PlayerScaffoldState;
  readonly inputs: PlayerInputs;
}

/** All that lies over the picture, from bottom to top. */
export function PlayerLayers({ player, inputs }: LayerProps) {
  const failure = usePlayerView(player, 'failure');
  return (
    <>
      <VideoLayer player={player} />
      {failure ? (
        <FailureLayer player={player} inputs={inputs} kind={failure} />
      ) : (
        <LoadingLayer player={player} inputs={inputs} />
      )}
    </>
  );
}
