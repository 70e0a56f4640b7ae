import type { AnyJob } from './platform/jobs/job.ts';
import { stremioSeriesVideos } from './sources/stremio/episodes/read_series_videos.ts';
import { xtreamJsonList } from './sources/xtream/read_list.ts';

/** Every job of the app: the host's threads know these and no others. */
export const jobs: readonly AnyJob[] = [xtreamJsonList, stremioSeriesVideos];
