/*
 * Turns libmpv's update calls into drawn pages, one render at a time. An update or a request to
 * draw again only sets a flag and wakes the loop, which runs until both flags are down. Each round
 * takes a free page from the stream, lets libmpv fill it off the main thread and hands it back to
 * be sent.
 */
import koffi from 'koffi';
import type { Libmpv, Pointer } from '../libmpv.ts';
import type { PictureStream } from './picture_stream.ts';
import { RenderParameters } from './render_parameters.ts';

const NEW_PICTURE = 1n;

const updateType = koffi.pointer(koffi.proto('void Update(void *context)'));

/** Draws the pictures of one libmpv core, each at its time, into the pages of a stream. */
export class PictureRenderer {
  private readonly parameters = new RenderParameters();
  private readonly renderer: Pointer;
  private stream: PictureStream | undefined;
  private number = 0;
  private isDrawing = false;
  private isUpdated = false;
  private isStale = false;

  constructor(
    private readonly libmpv: Libmpv,
    mpv: Pointer,
  ) {
    const place = koffi.alloc('void *', 1) as Pointer;
    const code = libmpv.createRenderer(place, mpv, this.parameters.forSoftware());
    if (code < 0) throw new Error(`libmpv can't draw here: ${libmpv.errorText(code)}`);
    this.renderer = koffi.decode(place, 'void *') as Pointer;
    const onUpdate = koffi.register(() => {
      this.isUpdated = true;
      this.wake();
    }, updateType);
    libmpv.onUpdate(this.renderer, onUpdate, null);
  }

  showOn(stream: PictureStream | undefined): void {
    this.stream = stream;
    this.drawAgain();
  }

  /** For a picture that was dropped, or a view that changed, while no new picture comes. */
  drawAgain(): void {
    this.isStale = true;
    this.wake();
  }

  private wake(): void {
    // A running loop sees the new flag by itself. A second one would overwrite the argument list
    // that libmpv is still reading, as all renders share that memory.
    if (this.isDrawing) return;
    this.isDrawing = true;
    void this.drawAll().finally(() => (this.isDrawing = false));
  }

  private async drawAll(): Promise<void> {
    while (this.isUpdated || this.isStale) {
      const isNew = this.isUpdated && this.takeUpdate();
      // An update without a new picture needs no drawing, unless the old one is stale.
      if (!isNew && !this.isStale) continue;
      if (isNew) this.number++;
      this.isStale = false;
      await this.draw();
    }
  }

  private takeUpdate(): boolean {
    // Lowered before asking, so that an update arriving during the drawing raises it again.
    this.isUpdated = false;
    return (BigInt(this.libmpv.update(this.renderer)) & NEW_PICTURE) !== 0n;
  }

  private async draw(): Promise<void> {
    const { stream } = this;
    const page = stream?.freePage();
    if (!stream || !page) {
      // libmpv still has to be rid of the picture, though nobody gets it.
      await this.render(this.parameters.forSkipping());
      return;
    }
    const code = await this.render(this.parameters.forPage(page));
    if (code < 0) {
      // The format stays changed for all later pictures; this one is drawn again into the same
      // page.
      this.parameters.useCommonFormat();
      await this.render(this.parameters.forPage(page));
    }
    stream.show(page, this.number);
  }

  private render(parameters: Pointer): Promise<number> {
    return new Promise((resolve, reject) =>
      this.libmpv.render.async(this.renderer, parameters, (error, code) =>
        error ? reject(error) : resolve(code),
      ),
    );
  }
}
