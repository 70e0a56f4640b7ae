/*
 * Ties a picture view to the life of a React element. A new engine disposes of the view and builds
 * another, while a new fit or callback reaches the existing one through refs.
 */
import { useEffect, useRef, type CSSProperties } from 'react';
import type { PictureFit } from '../host/picture_stream.ts';
import type { MediaEngine } from './media_engine.ts';
import type { PictureCount } from './picture_messages.ts';
import { PictureView } from './picture_view.ts';

interface VideoViewProps {
  readonly engine: MediaEngine;
  readonly fit?: PictureFit;
  readonly className?: string;
  readonly style?: CSSProperties;
  /** Told about once a second while pictures come. */
  readonly onCount?: (count: PictureCount) => void;
}

/** The picture of an engine: an ordinary element, black before the film begins. */
export function VideoView({ engine, fit = 'contain', className, style, onCount }: VideoViewProps) {
  const element = useRef<HTMLDivElement>(null);
  const view = useRef<PictureView>(undefined);
  const latest = useRef({ fit, onCount });

  // Runs after every render, and stands before the effect that creates the view so that this one
  // finds the newest fit.
  useEffect(() => {
    latest.current = { fit, onCount };
    view.current?.setFit(fit);
  });

  useEffect(() => {
    if (!element.current) return undefined;
    // The callback is looked up at each count, so a new `onCount` needs no new worker.
    const created = new PictureView(element.current, engine, latest.current.fit, (count) =>
      latest.current.onCount?.(count),
    );
    view.current = created;
    return () => {
      created.dispose();
      view.current = undefined;
    };
  }, [engine]);

  return (
    <div
      ref={element}
      className={className}
      style={{ overflow: 'hidden', background: 'black', ...style }}
    />
  );
}
