import type { ServerResponse } from 'node:http';
import type { MediaNews } from '../../../src/platform/host/media.ts';
import type { PictureFit, PictureRequest } from '../../../src/platform/host/picture_stream.ts';
import type { PlainData } from '../../../src/platform/host/plain_data.ts';
import type { MpvCore } from '../mpv_core.ts';
import { isHdr } from '../picture_filters.ts';
import type { PictureRenderer } from './picture_renderer.ts';
import type { Size } from './picture_size.ts';
import { PictureStream } from './picture_stream.ts';

/** A contained picture is drawn in the film's own shape: kept apart by a rounding, it would get a bar. */
const FIT_PROPERTIES: Readonly<Record<PictureFit, { keepaspect: string; panscan: string }>> = {
  contain: { keepaspect: 'no', panscan: '0' },
  cover: { keepaspect: 'yes', panscan: '1' },
  fill: { keepaspect: 'no', panscan: '0' },
};

/** How long tone mapping may take to come, and then to reach the picture. */
const MAPPING_COMES_MS = 500;
const MAPPING_SHOWS_MS = 300;

/** Brings the film to the newest page that asked for its pictures. */
export class Screen {
  private stream: PictureStream | undefined;
  private opening = 0;
  private film: Size | undefined;
  private isHdr = false;
  private timer: NodeJS.Timeout | undefined;

  constructor(
    private readonly renderer: PictureRenderer,
    private readonly core: MpvCore,
  ) {}

  hear(opening: number, news: MediaNews): void {
    if (opening !== this.opening) {
      this.opening = opening;
      this.film = undefined;
      this.isHdr = false;
      clearTimeout(this.timer);
    }
    if (news.kind !== 'property' || news.name !== 'video-out-params') return;
    const film = readSize(news.value);
    const wasHdr = this.isHdr;
    this.isHdr = isHdr(news.value);
    // The first pictures of such a film would be a white flash.
    const delayMs = this.isHdr ? MAPPING_COMES_MS : wasHdr ? MAPPING_SHOWS_MS : 0;
    clearTimeout(this.timer);
    if (delayMs === 0) this.take(film);
    else this.timer = setTimeout(() => this.take(film), delayMs);
  }

  show(request: PictureRequest, response: ServerResponse): void {
    const stream = new PictureStream(request, response, () => this.renderer.drawAgain());
    stream.expect(this.opening, this.film);
    response.on('close', () => this.leave(stream));
    this.stream?.end();
    this.stream = stream;
    void this.fit(stream);
  }

  private async fit(stream: PictureStream): Promise<void> {
    const properties = Object.entries(FIT_PROPERTIES[stream.request.fit]);
    // Or the first picture would still be fitted as for the view before.
    await Promise.allSettled(properties.map(([name, value]) => this.core.setProperty(name, value)));
    if (this.stream === stream) this.renderer.showOn(stream);
  }

  private take(film: Size | undefined): void {
    this.film = film;
    this.stream?.expect(this.opening, film);
    this.renderer.drawAgain();
  }

  private leave(stream: PictureStream): void {
    if (this.stream !== stream) return;
    this.stream = undefined;
    this.renderer.showOn(undefined);
  }
}

function readSize(value: PlainData): Size | undefined {
  if (value === null || typeof value !== 'object') return undefined;
  const { dw: width, dh: height } = value as { dw?: unknown; dh?: unknown };
  return typeof width === 'number' && typeof height === 'number' && width > 0 && height > 0
    ? { width, height }
    : undefined;
}
