/**
 * Milliseconds for each step; nothing waits without a limit that the caller named. A step that takes
 * longer fails with an error named "TimeoutError".
 */
export interface HttpLimits {
  readonly connectMs: number;
  readonly headMs: number;
  /** Up to a minute; then a body that brings next to nothing for a minute counts as silent, too. */
  readonly chunkMs: number;
  /** From the call to the end of the body; absent for streams that never end. */
  readonly totalMs?: number;
}

export interface HttpRequest {
  readonly method?: 'GET' | 'HEAD' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** Sent as written, as far as the protocol allows. */
  readonly url: string;
  readonly headers?: Readonly<Record<string, string>>;
  readonly body?: string | Uint8Array;
  readonly limits: HttpLimits;
  /**
   * How many redirects are followed (5); one more is given back as it came, like one that leads out
   * of the web. Credentials never go on to another host.
   */
  readonly maxRedirects?: number;
  /** Asks for gzip and unpacks it. Without it the body comes as the server sends it. */
  readonly gzip?: boolean;
  /** A new connection that is closed at the end; otherwise one may be kept for the next request. */
  readonly ownConnection?: boolean;
  /** While a film or channel that plays here lacks data, the body comes slowly. */
  readonly givesWay?: boolean;
}

export interface HttpResponse {
  readonly status: number;
  /** The address that answered, after redirects. */
  readonly url: string;
  /** Names in lower case; values of a repeated header are joined by ", ". */
  readonly headers: Readonly<Record<string, string>>;
  /** Holds the connection until it is read to its end or cancelled. */
  readonly body: ReadableStream<Uint8Array>;
}

export interface HostHttp {
  /** Ends when the head is there; aborting or cancelling the body closes the connection. */
  send(request: HttpRequest, signal?: AbortSignal): Promise<HttpResponse>;
}
