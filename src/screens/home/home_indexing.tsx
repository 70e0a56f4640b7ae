import { useState } from 'react';
import { useTexts } from '../../core/texts/use_texts.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import {
  activeSourcesProvider,
  unreadSourceIdsProvider,
} from '../../sources/store/active_sources.ts';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { IndexingPanel } from '../sources/indexing_panel.tsx';
import { homeCatalogProvider, homeEmptyProvider } from './data/home_catalog.ts';
import { HomeAnchor } from './tv/home_anchor.tsx';

/** Whether an empty home waits for what a source will bring. */
export function useAwaitsSources(): boolean {
  const isEmpty = useProvider(homeEmptyProvider);
  const isUnread = useProvider(unreadSourceIdsProvider, ({ value = [] }) => value.length > 0);
  const isLoading = useProvider(homeCatalogProvider, (catalog) => catalog.isLoading);
  const [wasAwaiting, setWasAwaiting] = useState(false);
  // What was just read has yet to be looked up.
  const isAwaiting = isEmpty && (isUnread || (wasAwaiting && isLoading));
  if (isAwaiting !== wasAwaiting) setWasAwaiting(isAwaiting);
  return isAwaiting;
}

/** In the place of an empty home, until the first source has brought something. */
export function HomeIndexing() {
  const { home, candidates } = useTexts();
  const sources = useProvider(activeSourcesProvider, ({ value }) => value) ?? [];
  return (
    <>
      {useIsTvLayout() && <HomeAnchor label="home:indexing-anchor" />}
      <IndexingPanel sources={sources} title={candidates.indexing} message={home.titlesComing} />
    </>
  );
}
