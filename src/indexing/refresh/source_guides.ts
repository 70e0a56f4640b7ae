import { provider } from '../../platform/providers/providers.ts';

/** What the TV guide does when a source changes. A source's own guide has the id of the source. */
export interface SourceGuides {
  refreshGuide(sourceId: string, options: { readonly force: boolean }): Promise<void>;
  /** Has what the source's channels show now and next read anew. */
  invalidateGuideProviders(sourceId: string): void;
}

/** Guides that nobody refreshes yet: who does puts its own here. */
export const sourceGuidesProvider = provider<SourceGuides>(() => ({
  refreshGuide: async () => undefined,
  invalidateGuideProviders: () => undefined,
}));
