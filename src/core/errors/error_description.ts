export interface ErrorDescription {
  readonly message: string;
  /** The error's own words without secrets, for those who ask. */
  readonly detail: string | undefined;
}
