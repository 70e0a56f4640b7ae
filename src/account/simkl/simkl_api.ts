import type { ApiClient } from '../../core/backend/api_client.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import {
  type JsonObject,
  optionalNumber,
  optionalWholeNumber,
  textMember,
} from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import { confirmedProfileProvider, unansweredChoice } from '../profiles/confirmed_profile.ts';
import { syncEngineRunProvider } from '../sync/sync_runner.ts';
import { readSimklConnection, type SimklConnection } from './simkl_connection.ts';

const PIN_LIFETIME_S = 900;

/** What people type on Simkl's page to link their account. */
export interface SimklPin {
  readonly userCode: string;
  readonly verificationUrl: string;
  readonly expiresInS: number;
}

/** How many titles each side could send to the other. */
export interface SimklSyncPreview {
  readonly orvyCompleted: number;
  readonly simklCompleted: number;
}

/** Simkl keeps a history of what people watch. Only the backend talks to it; this asks the backend to. */
export class SimklApi {
  constructor(
    private readonly client: ApiClient,
    /** Fails where the backend would take what follows for another profile. */
    private readonly openProfile: () => Promise<void>,
  ) {}

  /** None where there is no link. */
  async connection(): Promise<SimklConnection | undefined> {
    const answer = await this.client.getJson('/v1/simkl/connection', { authenticated: true });
    return readSimklConnection(answer);
  }

  async startPin(): Promise<SimklPin> {
    const answer = await this.post('pin/start');
    // Not kept, but one of another kind tells that this is no PIN.
    optionalNumber(answer, 'interval');
    return {
      userCode: textMember(answer, 'user_code', ''),
      verificationUrl: textMember(answer, 'verification_url', ''),
      expiresInS: optionalWholeNumber(answer, 'expires_in') ?? PIN_LIFETIME_S,
    };
  }

  /** The new link without its details; none until somebody has confirmed the PIN. */
  async pollPin(userCode: string): Promise<SimklConnection | undefined> {
    const { connected, user_name } = await this.post('pin/poll', { user_code: userCode });
    return readSimklConnection({ connected, user_name });
  }

  async syncPreview(): Promise<SimklSyncPreview> {
    const answer = await this.sync('preview');
    return {
      orvyCompleted: countIn(answer, 'orvy_completed'),
      simklCompleted: countIn(answer, 'simkl_completed'),
    };
  }

  /** Answers how many titles were sent. */
  async exportHistory(): Promise<number> {
    return countIn(await this.sync('export'), 'count');
  }

  /** Answers how many titles came. */
  async importHistory(): Promise<number> {
    return countIn(await this.sync('import'), 'count');
  }

  /** Has the backend look for news on Simkl, and answers how much came. */
  async syncCheck(): Promise<number> {
    const answer = await this.sync('check');
    optionalNumber(answer, 'skipped');
    return countIn(answer, 'imported');
  }

  /** By the names that the backend has for the features. */
  async updateSettings(features: Readonly<Record<string, boolean>>): Promise<void> {
    if (Object.keys(features).length === 0) return;
    await this.client.patchJson('/v1/simkl/settings', { features });
  }

  disconnect(): Promise<void> {
    return this.client.deleteNoResult('/v1/simkl/disconnect');
  }

  /** Tells where a title was paused, in percent. Never fails: nobody who pauses waits for it. */
  async scrobblePause(title: ContentIdentity, progress: number): Promise<void> {
    const { provider: source, mediaType, contentId, seasonNumber, episodeNumber } = title;
    const pause = {
      provider: source,
      media_type: mediaType,
      content_id: contentId,
      progress,
      ...(seasonNumber !== undefined && { season_number: seasonNumber }),
      ...(episodeNumber !== undefined && { episode_number: episodeNumber }),
    };
    try {
      await this.client.postNoResult('/v1/simkl/scrobble/pause', pause, { authenticated: true });
    } catch (error) {
      reportHandledError(error, {
        tags: { error_origin: 'simkl_scrobble_pause' },
        extras: { provider: source, media_type: mediaType, best_effort: true },
      });
    }
  }

  /** The history is that of a profile. */
  private async sync(what: string): Promise<JsonObject> {
    await this.openProfile();
    return this.post(`sync/${what}`);
  }

  private post(path: string, body?: JsonObject): Promise<JsonObject> {
    return this.client.postJson(`/v1/simkl/${path}`, body, { authenticated: true });
  }
}

export const simklApiProvider = provider((ref) => {
  const confirmed = ref.watch(confirmedProfileProvider);
  return new SimklApi(ref.watch(apiClientProvider), async () => {
    const profileId = ref.read(selectedProfileIdProvider);
    if (profileId === undefined || confirmed.is(profileId)) return;
    // It begins with the choice of the profile.
    await ref.read(syncEngineRunProvider)({ force: true });
    if (!confirmed.is(profileId)) throw unansweredChoice();
  });
});

function countIn(answer: JsonObject, name: string): number {
  return optionalWholeNumber(answer, name) ?? 0;
}
