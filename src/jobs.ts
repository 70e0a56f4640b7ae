import { renewSessionJob } from './core/backend/renew_session.ts';
import { indexSourceJob } from './indexing/reading/index_source_job.ts';
import { downloadGuideStreaming } from './live/epg/import/download_guide_streaming.ts';
import { parseGuideDocument } from './live/epg/import/parse_guide_document.ts';
import { findGuideChannels } from './live/epg/matching/find_guide_channels.ts';
import { matchGuideChannels } from './live/epg/matching/match_guide_channels.ts';
import { searchGuideChannels } from './live/epg/matching/search_guide_channels.ts';
import type { AnyJob } from './platform/jobs/job.ts';
import { m3uLiveCatalog } from './sources/m3u/catalog/m3u_live_catalog.ts';
import { m3uValidate } from './sources/m3u/validate_playlist.ts';
import { stremioSeriesVideos } from './sources/stremio/episodes/read_series_videos.ts';
import { xtreamJsonList } from './sources/xtream/client/read_list.ts';

/** Every job of the app: the host's threads know these and no others. */
export const jobs: readonly AnyJob[] = [
  indexSourceJob,
  xtreamJsonList,
  m3uValidate,
  m3uLiveCatalog,
  stremioSeriesVideos,
  downloadGuideStreaming,
  parseGuideDocument,
  findGuideChannels,
  matchGuideChannels,
  searchGuideChannels,
  renewSessionJob,
];
