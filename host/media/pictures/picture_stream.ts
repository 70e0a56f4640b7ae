import type { ServerResponse } from 'node:http';
import type { PictureRequest } from '../../../src/platform/host/picture_stream.ts';
import { PicturePage } from './picture_page.ts';
import { pictureSize, type Size } from './picture_size.ts';

/** One page is drawn while the other one is on its way. */
const PAGES = 2;

/** Sends pictures over one answer, as fast as the page takes them. */
export class PictureStream {
  private free: PicturePage[] = [];
  private size: Size | undefined;
  private opening = 0;
  private hasDropped = false;

  constructor(
    readonly request: PictureRequest,
    private readonly response: ServerResponse,
    private readonly onRoom: () => void,
  ) {}

  /** Which film comes now, and its size as soon as it has one. */
  expect(opening: number, film: Size | undefined): void {
    const size = film && pictureSize(this.request, film);
    this.opening = opening;
    if (size?.width === this.size?.width && size?.height === this.size?.height) return;
    this.size = size;
    this.free = size
      ? Array.from({ length: PAGES }, () => new PicturePage(size.width, size.height))
      : [];
  }

  /** Without one the picture is dropped, never kept waiting. */
  freePage(): PicturePage | undefined {
    const page = this.free.pop();
    this.hasDropped = !page;
    if (page) page.opening = this.opening;
    return page;
  }

  /** `number` counts the pictures, dropped ones too. */
  show(page: PicturePage, number: number): void {
    if (this.response.writableEnded || this.response.destroyed) return;
    page.writeHead(number);
    this.response.write(page.bytes, () => {
      if (page.width === this.size?.width && page.height === this.size.height) this.free.push(page);
      // Else a film that pauses now would keep an older picture.
      if (this.hasDropped) this.onRoom();
    });
  }

  end(): void {
    this.response.end();
  }
}
