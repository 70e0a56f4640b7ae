/** What can go wrong between the app and its host, or in the host itself. */
export type HostErrorCode =
  | 'HOST_LOST'
  | 'TAKEN_OVER'
  | 'FOLDER_NOT_WRITABLE'
  | 'PATH_OUTSIDE'
  | 'DISK_FULL'
  | 'FILE_MISSING'
  | 'DATABASE_DAMAGED'
  | 'DATABASE_BUSY'
  | 'DATABASE_FAILED'
  | 'DATABASE_CLOSED'
  | 'DATABASE_NEWER'
  | 'TRANSACTION_ENDED'
  | 'SECRETS_UNAVAILABLE'
  | 'ADDRESS_REFUSED'
  | 'MEDIA_FAILED'
  | 'UPDATE_REFUSED'
  | 'JOB_UNKNOWN'
  | 'JOB_CRASHED'
  | 'NOT_SUPPORTED';

export class HostError extends Error {
  override readonly name = 'HostError';

  constructor(
    readonly code: HostErrorCode,
    message: string,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}

/** Whether the host failed with this code, also where a job's own error stands for the host's. */
export function isHostFailure(error: unknown, code: HostErrorCode): boolean {
  return error instanceof Error && 'code' in error && error.code === code;
}

/** No part of the platform listens on that channel. */
export class NoChannelHandlerError extends Error {
  override readonly name = 'NoChannelHandlerError';
}

/** The native side refused, with a code and a message of its own. */
export class ChannelError extends Error {
  override readonly name = 'ChannelError';

  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}
