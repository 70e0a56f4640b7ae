/*
 * Decides what the live page shows. LivePage passes three loading steps in turn: the active
 * sources, the request options and the catalogue index. Without sources it stops at the first.
 * LiveContent then chooses between a status panel, the TV view and the theater, from the index,
 * the surface and what is playing. A retry for the sources goes to the notifier named as origin,
 * while the other two steps ask their own provider again.
 */
import { currentPlaybackProvider } from '../../catalog/playback/current_playback.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import type { LiveCatalogIndex } from '../../live/groups/live_catalog_index.ts';
import { liveCatalogIndexProvider } from '../../live/groups/live_catalog_index_provider.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { sourceRequestOptionsProvider } from '../../sources/adapters/source_request_options_provider.ts';
import { isIndexedKind } from '../../sources/records/source_kind.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { activeSourcesProvider } from '../../sources/store/active_sources.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { IndexingPanel } from '../sources/indexing_panel.tsx';
import { AllGroupsHiddenPanel } from './panels/all_groups_hidden_panel.tsx';
import { LoadedPart } from './panels/loaded_part.tsx';
import { NoChannelPanel } from './panels/no_channel_panel.tsx';
import { NoSourcePanel } from './panels/no_source_panel.tsx';
import { StatusRoom } from './panels/status_room.tsx';
import { LiveTheater } from './theater/live_theater.tsx';
import { TvLiveChannelView } from './tv/tv_live_channel_view.tsx';
import { useTvLiveEntry } from './tv/use_tv_live_entry.ts';

/** Live television: a channel that plays, or what is missing for that. */
export function LivePage() {
  const { live: texts } = useTexts();
  // Called above the loading steps, so its state belongs to the page and doesn't start with
  // LiveContent, which mounts only once each step has a value.
  const entry = useTvLiveEntry();
  return (
    <LoadedPart
      provider={activeSourcesProvider}
      origin={sourcesNotifierProvider}
      title={texts.unavailable}
      retryKey="live:retry-sources"
    >
      {(sources) =>
        sources.length === 0 ? (
          <StatusRoom>
            <NoSourcePanel />
          </StatusRoom>
        ) : (
          <LoadedPart
            provider={sourceRequestOptionsProvider}
            title={texts.unavailable}
            retryKey="live:retry-runtime"
          >
            {() => (
              <LoadedPart
                provider={liveCatalogIndexProvider}
                title={texts.notLoaded}
                retryKey="live:retry"
              >
                {(index) => <LiveContent {...{ sources, index, entry }} />}
              </LoadedPart>
            )}
          </LoadedPart>
        )
      }
    </LoadedPart>
  );
}

interface LiveContentProps {
  readonly sources: readonly SourceRecord[];
  readonly index: LiveCatalogIndex;
  readonly entry: ReturnType<typeof useTvLiveEntry>;
}

function LiveContent({ sources, index, entry }: LiveContentProps) {
  const { live: texts } = useTexts();
  const surface = useProvider(appSurfaceProvider);
  // Another profile begins with its own channel.
  const profileId = useProvider(selectedProfileIdProvider);
  // Selects just this flag, so other changes in the playback don't redraw the page. It is
  // undefined when nothing plays, which counts as no.
  const isChannelPlaying = useProvider(currentPlaybackProvider, (playback) => playback?.isLive);
  // Its groups may be hidden on another device: what plays here goes on.
  const hasContent = index.groups.length > 0 || (surface !== 'tv' && isChannelPlaying);
  // The order of the cases matters. Existing channels with no group left to show mean that groups
  // are hidden, even while a source is still indexing; only without channels is it asked whether
  // some may yet come. On a TV a playing channel doesn't prevent this panel.
  if (!hasContent) {
    return (
      <StatusRoom>
        {index.hasChannels ? (
          <AllGroupsHiddenPanel index={index} />
        ) : sources.some(isToBeIndexed) ? (
          <IndexingPanel sources={sources} title={texts.indexing} message={texts.indexingHint} />
        ) : (
          <NoChannelPanel index={index} />
        )}
      </StatusRoom>
    );
  }
  if (surface === 'tv') return <TvLiveChannelView entry={entry} />;
  // The key makes React mount a new theater when the profile changes, so no state of the former
  // profile's theater carries over.
  return <LiveTheater key={profileId} surface={surface} />;
}

/**
 * An idle source counts as well as a syncing one: its channels may still come. In any other index
 * state, or for a kind that isn't indexed, having no channels is taken as the result, and
 * NoChannelPanel shows.
 */
function isToBeIndexed({ type, indexState }: SourceRecord): boolean {
  return isIndexedKind(type) && (indexState === 'syncing' || indexState === 'idle');
}
