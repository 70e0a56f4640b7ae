/**
 * Pairs a readable message with a fixed code, so that the reasons for refusing an update can be
 * told apart without parsing text.
 */
type AppUpdateErrorCode =
  | 'NOT_SIGNED'
  | 'FOR_ANOTHER_APP'
  | 'OLDER_THAN_KNOWN'
  | 'NO_WAY_TO_INSTALL';

/** Why nothing comes of an update. */
export class AppUpdateException extends Error {
  override readonly name = 'AppUpdateException';

  constructor(
    readonly code: AppUpdateErrorCode,
    message: string,
  ) {
    super(message);
  }
}
