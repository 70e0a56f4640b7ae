import koffi from 'koffi';
import type { Pointer } from '../libmpv.ts';
import type { PicturePage } from './picture_page.ts';

const Parameter = {
  end: 0,
  apiType: 1,
  skipRendering: 13,
  softwareSize: 17,
  softwareFormat: 18,
  softwareStride: 19,
  softwarePointer: 20,
} as const;

const MAX_PARAMETERS = 5;
const parameterType = koffi.struct({ type: 'int', data: 'void *' });

/** The argument lists of libmpv's software renderer, in memory that stays where it is. */
export class RenderParameters {
  private readonly list = koffi.alloc(parameterType, MAX_PARAMETERS) as Pointer;
  private readonly size = koffi.alloc('int', 2) as Pointer;
  private readonly stride = koffi.alloc('size_t', 1) as Pointer;
  private readonly yes = koffi.alloc('int', 1) as Pointer;
  private readonly software = textInMemory('sw');
  private format = textInMemory('rgba');

  constructor() {
    koffi.encode(this.yes, 'int', 1);
  }

  forSoftware(): Pointer {
    return this.write([[Parameter.apiType, this.software]]);
  }

  forSkipping(): Pointer {
    return this.write([[Parameter.skipRendering, this.yes]]);
  }

  forPage(page: PicturePage): Pointer {
    koffi.encode(this.size, 'int', [page.width, page.height], 2);
    koffi.encode(this.stride, 'size_t', page.width * 4);
    return this.write([
      [Parameter.softwareSize, this.size],
      [Parameter.softwareFormat, this.format],
      [Parameter.softwareStride, this.stride],
      [Parameter.softwarePointer, page.pixels],
    ]);
  }

  /** The one format that every libmpv draws; its fourth byte is 0, which the page mends. */
  useCommonFormat(): void {
    this.format = textInMemory('rgb0');
  }

  private write(parameters: readonly (readonly [type: number, data: Pointer])[]): Pointer {
    const list = [...parameters, [Parameter.end, null] as const];
    const records = list.map(([type, data]) => ({ type, data }));
    koffi.encode(this.list, parameterType, records, records.length);
    return this.list;
  }
}

function textInMemory(text: string): Pointer {
  const bytes = [...Buffer.from(`${text}\0`)];
  const memory = koffi.alloc('uint8_t', bytes.length) as Pointer;
  koffi.encode(memory, 'uint8_t', bytes, bytes.length);
  return memory;
}
