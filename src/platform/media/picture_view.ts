import { pictureStreamAddress, type PictureFit } from '../host/picture_stream.ts';
import type { MediaEngine } from './media_engine.ts';
import type { PictureCount, PictureOrder, PictureReport } from './picture_messages.ts';

/** While a view is being resized, its last picture is stretched. */
const RESIZE_DELAY_MS = 100;
/** A lost engine is noticed by then, and a new one can be asked. */
const ASK_AGAIN_MS = 500;

/** Shows the pictures of an engine in an element, at the size that it has on the screen. */
export class PictureView {
  private readonly canvas = document.createElement('canvas');
  private readonly worker = new Worker(new URL('./picture_worker.ts', import.meta.url), {
    type: 'module',
  });
  private readonly resizes: ResizeObserver;
  private readonly stopListening: () => void;
  private readonly askNow = (): void => this.askIn(0);
  private size = { width: 0, height: 0 };
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isWaiting = false;

  constructor(
    parent: HTMLElement,
    private readonly engine: MediaEngine,
    private fit: PictureFit,
    private readonly onCount: (count: PictureCount) => void = () => undefined,
  ) {
    // The pictures have the right shape; this bridges the moment after a change of size.
    this.canvas.style.cssText = 'display: block; width: 100%; height: 100%; object-fit: contain';
    parent.append(this.canvas);
    const canvas = this.canvas.transferControlToOffscreen();
    this.order({ kind: 'canvas', canvas }, [canvas]);
    this.order({ kind: 'opening', opening: engine.opening });
    this.worker.addEventListener('message', ({ data }: MessageEvent<PictureReport>) => {
      if (data.kind === 'shown') this.onCount(data);
      else this.askIn(ASK_AGAIN_MS);
    });
    this.stopListening = engine.listen('opening', (opening) => {
      this.order({ kind: 'opening', opening });
      if (this.isWaiting) this.askNow();
    });
    document.addEventListener('visibilitychange', this.askNow);
    this.resizes = new ResizeObserver(([entry]) => entry && this.resize(entry));
    this.resizes.observe(parent, { box: 'device-pixel-content-box' });
  }

  setFit(fit: PictureFit): void {
    if (fit === this.fit) return;
    this.fit = fit;
    this.askNow();
  }

  dispose(): void {
    clearTimeout(this.timer);
    this.resizes.disconnect();
    document.removeEventListener('visibilitychange', this.askNow);
    this.stopListening();
    this.worker.terminate();
    this.canvas.remove();
  }

  private resize({ contentRect, devicePixelContentBoxSize: [box] }: ResizeObserverEntry): void {
    if (!box) return;
    const isFirst = this.size.width === 0;
    // The box knows nothing of a window that scales its page, as a television's does.
    this.size = {
      width: Math.max(box.inlineSize, Math.floor(contentRect.width * devicePixelRatio)),
      height: Math.max(box.blockSize, Math.floor(contentRect.height * devicePixelRatio)),
    };
    this.askIn(isFirst ? 0 : RESIZE_DELAY_MS);
  }

  private askIn(delayMs: number): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.ask(), delayMs);
  }

  private async ask(): Promise<void> {
    const { width, height } = this.size;
    if (document.hidden || width === 0 || height === 0) {
      this.order({ kind: 'stream', address: undefined });
      return;
    }
    try {
      const address = await this.engine.pictures();
      const { fit } = this;
      this.order({
        kind: 'stream',
        address: pictureStreamAddress(address, { width, height, fit }),
      });
      this.isWaiting = false;
    } catch {
      // The next opening tells whoever plays why there is no engine, or brings a new one.
      this.isWaiting = true;
    }
  }

  private order(order: PictureOrder, transferred: Transferable[] = []): void {
    this.worker.postMessage(order, transferred);
  }
}
