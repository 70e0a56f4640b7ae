/*
 * Stacks the layers over the video and chooses which of them exist on TV, on touch surfaces, and
 * in a docked or embedded player. Most layers read the shared player's view state themselves and
 * decide whether they show, so the top level passes little more than the player and its inputs. A
 * wrapper around them all turns mouse movement into shown controls.
 */
import type { PointerEvent, ReactNode } from 'react';
import { InAppPlayerControls } from '../controls/touch/in_app_player_controls.tsx';
import { TvControls } from '../controls/tv/tv_controls.tsx';
import { EdgeSwipe } from '../gestures/edge_swipe.tsx';
import { PlayerSeekHint } from '../gestures/player_seek_hint.tsx';
import { PlayerTapSurface } from '../gestures/player_tap_surface.tsx';
import type { LayerProps } from '../scaffold/layer_props.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';
import { AudioOnlyLayer } from './audio_only_layer.tsx';
import { CloseLayer } from './close_layer.tsx';
import { FadingLayer } from './fading_layer.tsx';
import { FailureLayer } from './failure_layer.tsx';
import { HdrBadgeLayer } from './hdr_badge_layer.tsx';
import styles from './layers.module.css';
import { ChannelDigitsLayer, ChannelFlashLayer } from './live_layers.tsx';
import { LoadingLayer } from './loading_layer.tsx';
import { UpNextLayer } from './up_next_layer.tsx';
import { VideoLayer } from './video_layer.tsx';

interface PlayerLayersProps extends LayerProps {
  /** Beside the list of channels. */
  readonly isDocked: boolean;
}

/** All that lies over the picture, from bottom to top. */
export function PlayerLayers({ player, inputs, isDocked }: PlayerLayersProps) {
  const failure = usePlayerView(player, 'failure');
  const layer = { player, inputs };
  // The order matters: the tap surface lies below the controls, so their buttons get a press
  // first, and the close button comes last, so it stays within reach above a failure panel. The
  // loader and the failure panel exclude each other.
  return (
    <PointerArea player={player}>
      <VideoLayer player={player} />
      {!player.isTv && <TouchLayer player={player} isDocked={isDocked} />}
      <HdrBadgeLayer {...layer} />
      <AudioOnlyLayer {...layer} isDocked={isDocked} />
      {!failure && <LoadingLayer {...layer} />}
      {player.isTv ? <TvLayer {...layer} /> : <ControlsLayer {...layer} isDocked={isDocked} />}
      {!isDocked && <ChannelFlashLayer {...layer} />}
      {failure && <FailureLayer {...layer} kind={failure} isDocked={isDocked} />}
      <ChannelDigitsLayer player={player} />
      <UpNextLayer {...layer} />
      {!player.isTv && !inputs.embedded && <CloseLayer {...layer} />}
    </PointerArea>
  );
}

/** A mouse that moves over the picture shows the controls, and goes with them. */
function PointerArea({ player, children }: Pick<LayerProps, 'player'> & { children: ReactNode }) {
  const areControlsShown = usePlayerView(player, 'areControlsShown');
  const { controls } = player;
  // Touch and pen moves are ignored. A mouse event with a movement of 0 and 3 shows the controls,
  // one with 0 and 0 doesn't.
  const reveal = ({ pointerType, movementX, movementY }: PointerEvent): void => {
    // What moves below a resting mouse is no sign of life.
    if (pointerType !== 'mouse' || (movementX === 0 && movementY === 0)) return;
    controls.revealControls();
  };
  // On TV the layers are returned without a wrapper, so no pointer handling takes place.
  if (player.isTv) return children;
  return (
    <div
      className={styles.layer}
      data-cursor={areControlsShown}
      onPointerMove={reveal}
      onPointerLeave={() => controls.scheduleControlsAutoHide()}
    >
      {children}
    </div>
  );
}

function TouchLayer({ player, isDocked }: Pick<PlayerLayersProps, 'player' | 'isDocked'>) {
  const { isLive } = usePlayerView(player, 'request');
  const isOpening = usePlayerView(player, 'isOpening');
  // A film takes no taps until it has opened. A channel does, so it can be swiped away from while
  // it is still loading.
  if (isOpening && !isLive) return null;
  return (
    <PlayerTapSurface player={player}>
      {isLive && !isDocked && <EdgeSwipe player={player} />}
    </PlayerTapSurface>
  );
}

/**
 * Unlike the touch controls, these don't fade: they are mounted and removed at once.
 */
function TvLayer(layer: LayerProps) {
  const areControlsShown = usePlayerView(layer.player, 'areControlsShown');
  const isOpening = usePlayerView(layer.player, 'isOpening');
  const failure = usePlayerView(layer.player, 'failure');
  // The remote would lead to what lies below the failure.
  return areControlsShown && !isOpening && !failure && <TvControls {...layer} />;
}

function ControlsLayer({ player, inputs, isDocked }: PlayerLayersProps) {
  const areControlsShown = usePlayerView(player, 'areControlsShown');
  const isOpening = usePlayerView(player, 'isOpening');
  const { isLive } = usePlayerView(player, 'request');
  const failure = usePlayerView(player, 'failure');
  const hintSeconds = usePlayerView(player, 'seekHintSeconds');
  const isHintShown = usePlayerView(player, 'isSeekHintShown');
  // The controls of a channel already show during opening, which LoadingLayer counts on when it
  // leaves out its loader; those of a film wait until it has opened. After a failure a docked
  // player hides them, while elsewhere they may stay visible but inert, below the panel.
  const isShown = areControlsShown && (isLive || !isOpening) && !(isDocked && failure);
  // The seek hint has a layer and a flag of its own, so it can appear without the controls. It is
  // inert throughout and fades out in 180 ms instead of the usual 240.
  return (
    <>
      <FadingLayer isShown={isHintShown} isInert fadeOutMs={180} testId="player:layer:seek-hint">
        <PlayerSeekHint seconds={hintSeconds} />
      </FadingLayer>
      <FadingLayer isShown={isShown} isInert={failure !== undefined} testId="player:layer:controls">
        <InAppPlayerControls player={player} inputs={inputs} isDocked={isDocked} />
      </FadingLayer>
    </>
  );
}
