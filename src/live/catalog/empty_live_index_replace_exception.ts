import { registerErrorClass } from '../../platform/host/wire/wire_errors.ts';

/** A run that found no channel must not wipe a source that has some. */
export class EmptyLiveIndexReplaceException extends Error {
  override readonly name = 'EmptyLiveIndexReplaceException';

  constructor(
    readonly sourceId: string,
    readonly existingChannelCount: number,
  ) {
    super(
      `refused to replace ${existingChannelCount} existing channels of source "${sourceId}" with an empty live index.`,
    );
  }
}

// It comes back from jobs as what it is.
registerErrorClass('EmptyLiveIndexReplaceException', EmptyLiveIndexReplaceException);
