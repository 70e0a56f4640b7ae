/** What another device did to a source. */
export type SourceChange =
  | {
      /** An update counts when it changed how the source or its guide is reached. */
      readonly type: 'created' | 'updated';
      readonly sourceId: string;
      readonly isActive: boolean;
      readonly changedAt?: Date;
    }
  | { readonly type: 'deleted'; readonly sourceId: string };
