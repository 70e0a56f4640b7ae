import type { AddedSource } from '../../indexing/editing/add_source.ts';

/** Why a source can't be used, as its check told. */
export interface SourceValidationNote {
  readonly code: string | undefined;
  readonly message: string | undefined;
}

/** What the page that tells of a new source gets from the form that added it. */
export class SourceAddResultArgs {
  readonly pendingSave: Promise<AddedSource> | undefined;
  readonly validationNote: SourceValidationNote | undefined;

  constructor(
    readonly kind: 'xtream' | 'm3u',
    found: Partial<Pick<SourceAddResultArgs, 'pendingSave' | 'validationNote'>> = {},
  ) {
    this.pendingSave = found.pendingSave;
    this.validationNote = found.validationNote;
  }

  /** None for anything else that travelled with a navigation. */
  static of(extra: unknown): SourceAddResultArgs | undefined {
    return extra instanceof SourceAddResultArgs ? extra : undefined;
  }
}
