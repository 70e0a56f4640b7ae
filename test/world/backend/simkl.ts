/*
 * Plays the Simkl service together with the backend routes that link an account to it. A device
 * starts a PIN, settle records what became of it, and the next poll turns an approved PIN into a
 * link on the account. The sync routes then compare the titles completed in the selected profile
 * with those in the link. Each change of the link goes through changeLink, so that it also becomes
 * a record for the account's devices.
 */
import type { StandInServer } from '../stand_in_server.ts';
import { films } from '../titles.ts';
import type { BackendAccount, SimklLink } from './account.ts';
import { bodyOf, jsonAnswer, refusal } from './answers.ts';
import type { BackendManner } from './manner.ts';
import type { BackendRecords } from './records.ts';
import type { BackendSessions } from './sessions.ts';

type Json = Readonly<Record<string, unknown>>;

/**
 * A PIN belongs to the account that started it; without an outcome it is still waiting.
 */
interface Pin {
  readonly account: BackendAccount;
  outcome?: 'approved' | 'refused' | 'expired';
}

const FEATURES_OF_A_NEW_LINK = { scrobbling: true, history_import: true };
const POLL_INTERVAL_S = 5;
const SYNC = '/v1/simkl/sync/';
/**
 * Two titles are the same when these three members agree; others are ignored.
 */
const TITLE = ['provider', 'media_type', 'content_id'] as const;

/** What people have seen elsewhere, and told Simkl. */
const SEEN_ELSEWHERE = films.slice(1, 3).map(({ number }) => ({
  provider: 'tmdb',
  media_type: 'movie',
  content_id: `movie:${number}`,
}));

/** The outside service that keeps what people have watched, and the backend's dealings with it. */
export class SimklLinks {
  /** Of the PINs to come. */
  pinLifetimeS = 900;
  private readonly pins = new Map<string, Pin>();

  constructor(
    private readonly sessions: BackendSessions,
    private readonly manner: BackendManner,
  ) {}

  /** What a person does on Simkl's page, or time by itself; false for a PIN that nobody got. */
  settle(userCode: string, outcome: NonNullable<Pin['outcome']>): boolean {
    // Only the outcome is noted here; the link itself comes with the next poll.
    const pin = this.pins.get(userCode);
    if (pin) pin.outcome = outcome;
    return pin !== undefined;
  }

  serveOn(server: StandInServer): void {
    const { sessions } = this;
    const noLink = refusal(409, 'CONFLICT', 'There is no link with Simkl');
    server
      .serve(
        '/v1/simkl/connection',
        sessions.guard((_, { account }) => jsonAnswer(this.manner.word(linkJson(account.simkl)))),
      )
      .serve(
        '/v1/simkl/pin/start',
        sessions.guard((_, { account }) => {
          // Gives five digits, padded on the left: 42 becomes 00042.
          const userCode = String(Math.floor(Math.random() * 1e5)).padStart(5, '0');
          this.pins.set(userCode, { account });
          return jsonAnswer({
            user_code: userCode,
            verification_url: `${server.origin}/simkl`,
            expires_in: this.pinLifetimeS,
            interval: POLL_INTERVAL_S,
          });
        }),
      )
      .serve(
        '/v1/simkl/pin/poll',
        sessions.guard((request, { account }) => {
          const pin = this.pins.get(String(bodyOf(request).user_code));
          // An unknown code is refused here too, since undefined is not the account.
          if (pin?.account !== account || pin.outcome === 'refused' || pin.outcome === 'expired')
            return refusal(400, 'VALIDATION_ERROR', 'This PIN is refused, or too old');
          if (pin.outcome === undefined) return jsonAnswer({ connected: false });
          const [userName = ''] = account.user.email.split('@');
          // The constants are shared by all new links. That works because later changes build new
          // objects and arrays and don't alter these.
          changeLink(account, { userName, features: FEATURES_OF_A_NEW_LINK, seen: SEEN_ELSEWHERE });
          return jsonAnswer({ connected: true, user_name: userName });
        }),
      )
      .serve(
        '/v1/simkl/settings',
        sessions.guard((request, { account }) => {
          if (!account.simkl) return noLink;
          // What is sent wins over what was there: with both features on, { scrobbling: false }
          // turns off that one and keeps history_import. A body without features changes nothing.
          const features = { ...account.simkl.features, ...(bodyOf(request).features as Json) };
          changeLink(account, { ...account.simkl, features });
          return jsonAnswer({ features });
        }),
      )
      .serve(
        '/v1/simkl/disconnect',
        sessions.guard((_, { account }) => {
          changeLink(account);
          return { status: 204 };
        }),
      )
      .serve('/v1/simkl/scrobble/pause', sessions.guard({ status: 204 }))
      .serve(
        /^\/v1\/simkl\/sync\/[a-z]+$/,
        sessions.guardProfile(({ path }, { account, profile }) => {
          const { simkl, records } = account;
          if (!simkl) return noLink;
          const here = seenHere(records, profile.id);
          // With A and B completed here and B and C on Simkl, A is to be exported and C to be
          // imported.
          const toExport = without(here, simkl.seen);
          const toImport = without(simkl.seen, here);
          const lastSyncAt = new Date().toISOString();
          switch (path.slice(SYNC.length)) {
            case 'preview':
              return jsonAnswer({
                orvy_completed: toExport.length,
                simkl_completed: toImport.length,
              });
            case 'export':
              // The exported titles now count as seen on Simkl, so a second export finds 0.
              changeLink(account, { ...simkl, lastSyncAt, seen: [...simkl.seen, ...toExport] });
              return jsonAnswer({ count: toExport.length });
            case 'import':
              // A title begun here but not completed is among these as well; if its identity is
              // the same, its record is replaced and its position goes back to 0.
              for (const identity of toImport) {
                const data = { position_seconds: 0, completed: true };
                records.put(profile.id, { kind: 'progress', identity, data });
              }
              changeLink(account, { ...simkl, lastSyncAt });
              return jsonAnswer({ count: toImport.length });
            default:
              // Any other word in the path imports nothing and counts as skipped what an import
              // would bring.
              return jsonAnswer({ imported: 0, skipped: toImport.length });
          }
        }),
      );
  }
}

function linkJson(link: SimklLink | undefined): Json {
  return {
    connected: link !== undefined,
    user_name: link?.userName,
    features: link?.features,
    account_type: link && 'free',
    is_legacy: link?.isLegacy ?? false,
    needs_reauth: link?.needsReauth ?? false,
    last_sync_at: link?.lastSyncAt,
  };
}

/** Tells the account's devices too; without a link there is none any more. */
function changeLink(account: BackendAccount, link?: SimklLink): void {
  account.simkl = link;
  // The empty object says that there is a link, and undefined marks the record as deleted. Neither
  // has details, which only the connection route tells in full.
  account.records.put('', { kind: 'simkl_connection', identity: {}, data: link && {} });
}

/**
 * Titles that are only begun don't count as seen.
 */
function seenHere(records: BackendRecords, profileId: string): readonly Json[] {
  const progress = records.existing(profileId, 'progress');
  return progress.filter(({ data }) => data.completed === true).map(({ identity }) => identity);
}

function without(titles: readonly Json[], known: readonly Json[]): readonly Json[] {
  return titles.filter(
    (title) => !known.some((other) => TITLE.every((name) => title[name] === other[name])),
  );
}
