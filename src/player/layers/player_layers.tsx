import type { PictureFit } from '../../platform/host/picture_stream.ts';
import { VideoView } from '../../platform/media/video_view.tsx';
import type { PlayerInputs } from '../scaffold/player_inputs.ts';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';
import { FailureLayer } from './failure_layer.tsx';
import styles from './layers.module.css';
import { LoadingLayer } from './loading_layer.tsx';

const PICTURE_FITS = { fit: 'contain', zoom: 'cover', stretch: 'fill' } as const satisfies Record<
  string,
  PictureFit
>;

export interface LayerProps {
  readonly player: PlayerScaffoldState;
  readonly inputs: PlayerInputs;
}

/** All that lies over the picture, from bottom to top. */
export function PlayerLayers({ player, inputs }: LayerProps) {
  const failure = usePlayerView(player, 'failure');
  const videoFit = usePlayerView(player, 'videoFit');
  return (
    <>
      <VideoView
        engine={player.engine}
        fit={PICTURE_FITS[videoFit]}
        className={styles.layer}
        key="player:layer:video"
      />
      {failure ? (
        <FailureLayer player={player} inputs={inputs} kind={failure} />
      ) : (
        <LoadingLayer player={player} inputs={inputs} />
      )}
    </>
  );
}
