export interface ImageRequest {
  readonly url: string;
  readonly headers?: Readonly<Record<string, string>>;
}

/** Pictures of titles and channels, from the host's own cache on disk. */
export interface HostImages {
  /** The part in front of every image address; `imageAddress` adds the rest. */
  origin(): Promise<string>;
  /** Brings a picture into the cache before it is shown. */
  prefetch(request: ImageRequest): Promise<void>;
  clear(): Promise<void>;
}

/** An address for `<img crossOrigin="use-credentials">`. */
export function imageAddress(origin: string, request: ImageRequest): string {
  const query = new URLSearchParams({ url: request.url });
  if (request.headers) query.set('headers', JSON.stringify(request.headers));
  return `${origin}/image?${query.toString()}`;
}
