/*
 * A bench for trying the media engine by hand. The form sends commands to the engine, and the
 * small components read its state back through `useMedia`, so they show what the engine reports
 * and not what was clicked. All of them share the one engine that `PlayerBench` makes and disposes
 * of. Its log, failures and endings are listed below the controls.
 */
import { useEffect, useState } from 'react';
import type { Host } from '../platform/host/host.ts';
import type { PictureFit } from '../platform/host/picture_stream.ts';
import { MediaEngine } from '../platform/media/media_engine.ts';
import type { TrackKind } from '../platform/media/media_state.ts';
import type { PictureCount } from '../platform/media/picture_messages.ts';
import { useMedia } from '../platform/media/use_media.ts';
import { VideoView } from '../platform/media/video_view.tsx';
import styles from './player.module.css';
import type { WorkbenchItem } from './workbench_item.ts';

const FITS: readonly PictureFit[] = ['contain', 'cover', 'fill'];
const KINDS: readonly TrackKind[] = ['video', 'audio', 'subtitle'];
const MAX_LINES = 50;

export const items: readonly WorkbenchItem[] = [
  { name: 'Player', render: ({ host }) => <PlayerBench host={host} /> },
];

function PlayerBench({ host }: { host: Host }) {
  // The initializer runs for the first render only; calling the constructor directly would make an
  // engine with each render.
  const [engine] = useState(() => new MediaEngine(host));
  // The effect does nothing but return its cleanup, which disposes of the engine when the bench is
  // taken away, for example when another item is chosen.
  useEffect(() => () => void engine.dispose(), [engine]);
  return <Player engine={engine} />;
}

function Player({ engine }: { engine: MediaEngine }) {
  // The address last opened survives a reload.
  const [address, setAddress] = useState(() => localStorage.getItem('workbench address') ?? '');
  const [fit, setFit] = useState<PictureFit>('contain');
  const [count, setCount] = useState<PictureCount>();
  const log = useLog(engine);

  // As the form's action it also runs on Enter in the address field. The address is stored before
  // the engine gets it, so one that fails to open is still there next time.
  const open = (): void => {
    localStorage.setItem('workbench address', address);
    void engine.open({ url: address });
  };

  return (
    <div className={styles.player}>
      <VideoView className={styles.video} engine={engine} fit={fit} onCount={setCount} />
      <form className={styles.controls} action={open}>
        <input
          aria-label="Address"
          placeholder="Address of a film or channel"
          value={address}
          onChange={({ target }) => setAddress(target.value)}
        />
        <button type="submit">Open</button>
        <PlayButton engine={engine} />
        <button type="button" onClick={() => void engine.stop()}>
          Stop
        </button>
        <Position engine={engine} />
        {KINDS.map((kind) => (
          <TrackChoice key={kind} engine={engine} kind={kind} />
        ))}
        <select
          aria-label="Fit"
          value={fit}
          onChange={({ target }) => setFit(target.value as PictureFit)}
        >
          {FITS.map((name) => (
            <option key={name}>{name}</option>
          ))}
        </select>
        {count && (
          <output>
            {count.shown} shown, {count.missed} missed
          </output>
        )}
      </form>
      <ol className={styles.log} aria-label="Log">
        {log.map(({ number, text }) => (
          <li key={number}>{text}</li>
        ))}
      </ol>
    </div>
  );
}

/**
 * Label and command both follow the engine's state, so the button also turns when playback stops
 * by itself.
 */
function PlayButton({ engine }: { engine: MediaEngine }) {
  const playing = useMedia(engine, 'playing');
  return (
    <button type="button" onClick={() => void (playing ? engine.pause() : engine.play())}>
      {playing ? 'Pause' : 'Play'}
    </button>
  );
}

/**
 * The engine's position drives the slider: moving it merely asks for a seek, and the thumb settles
 * where the engine then reports to be. Position and duration are in milliseconds, as `clock`
 * expects.
 */
function Position({ engine }: { engine: MediaEngine }) {
  const position = useMedia(engine, 'position');
  const duration = useMedia(engine, 'duration');
  const buffering = useMedia(engine, 'buffering');
  return (
    <label className={styles.position}>
      <input
        type="range"
        aria-label="Position"
        max={duration}
        value={position}
        onChange={({ target }) => void engine.seek(target.valueAsNumber)}
      />
      {clock(position)} / {clock(duration)} {buffering && '…'}
    </label>
  );
}

/**
 * `no` means that no track of this kind is selected. It is shown when the engine marks none, and
 * choosing it hands `no` to `selectTrack` in place of an id.
 */
function TrackChoice({ engine, kind }: { engine: MediaEngine; kind: TrackKind }) {
  const tracks = useMedia(engine, 'tracks')[kind];
  return (
    <select
      aria-label={kind}
      value={tracks.find((track) => track.isSelected)?.id ?? 'no'}
      onChange={({ target }) => void engine.selectTrack(kind, target.value)}
    >
      <option value="no">no {kind}</option>
      {tracks.map(({ id, language, title, codec }) => (
        <option key={id} value={id}>
          {[id, language, title, codec].filter(Boolean).join(' · ')}
        </option>
      ))}
    </select>
  );
}

function useLog(engine: MediaEngine): readonly { number: number; text: string }[] {
  const [lines, setLines] = useState<{ number: number; text: string }[]>([]);
  useEffect(() => {
    const add = (text: string): void =>
      setLines((before) =>
        [...before, { number: (before.at(-1)?.number ?? 0) + 1, text }].slice(-MAX_LINES),
      );
    // Each `listen` returns the function that ends it; the cleanup calls them all, so a replaced
    // engine no longer writes here.
    const ends = [
      engine.listen('log', ({ level, prefix, text }) => add(`${level} ${prefix}: ${text}`)),
      engine.listen('failure', ({ code, reason }) => add(`${code} ${reason}`)),
      engine.listen('completed', (completed) => completed && add('The film has ended')),
    ];
    return () => ends.forEach((end) => end());
  }, [engine]);
  return lines;
}

/**
 * Cuts fractions of a second and does not fold minutes into hours: 3,725,900 ms are 3725 seconds,
 * shown as `62:05`.
 */
function clock(milliseconds: number): string {
  const seconds = Math.floor(milliseconds / 1000);
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}
