import { guideText } from '../guides/guide_document.ts';
import { channels } from '../media/playlist.ts';
import { packedAnswer } from '../packed_answer.ts';
import type { Answer, ReceivedRequest, StandInServer } from '../stand_in_server.ts';
import { liveLists, type PanelChannel, panelLists, streamPathsOf } from './panel_lists.ts';
import { SingleLine } from './single_line.ts';

export interface XtreamPartner {
  readonly server: StandInServer;
  /** What people type to add the account. Its password may change. */
  readonly config: {
    readonly baseUrl: string;
    readonly username: string;
    password: string;
  };
  /** What `user_info` says. */
  readonly account: Record<string, unknown>;
  /** What `server_info` says. */
  readonly serverInfo: Record<string, unknown>;
  /** What each action answers; texts and bytes are sent as they are. */
  readonly lists: Record<string, unknown>;
  /** The account's one stream at a time. */
  readonly line: SingleLine;
}

/** A panel with one account, whose streams lie on the media server. Other channels make it another panel. */
export function startXtream(
  server: StandInServer,
  mediaOrigin = '',
  ownChannels?: readonly PanelChannel[],
): XtreamPartner {
  const streamPaths = streamPathsOf(ownChannels);
  const partner: XtreamPartner = {
    server,
    config: { baseUrl: server.origin, username: 'anna', password: 'lamp' },
    serverInfo: {},
    account: { auth: 1, status: 'Active', max_connections: '1', active_cons: '0' },
    line: new SingleLine(),
    lists: { ...panelLists, ...(ownChannels && liveLists(ownChannels)) },
  };
  server
    .serve('/player_api.php', (request) => apiAnswer(partner, request))
    .serve('/xmltv.php', (request) => guideAnswer(partner, request))
    .serve(/^\/(live|movie|series|timeshift)\//, (request) => {
      const [, , username, password, ...rest] = request.path.split('/');
      const { config } = partner;
      if (username !== config.username || password !== config.password) return { status: 403 };
      const [id = ''] = rest.at(-1)?.split('.') ?? [];
      const place = streamPaths.get(id);
      if (place === undefined) return { status: 404 };
      const address = mediaOrigin + place;
      // A list of parts names them by their places on the media server.
      if (place.endsWith('.m3u8')) return { status: 302, headers: { location: address } };
      return partner.line.answer(request, address);
    });
  return partner;
}

/** To strangers a panel says nothing, with a success. */
function guideAnswer(partner: XtreamPartner, request: ReceivedRequest): Answer {
  const text = isKnown(partner, request) ? guideText(channels, new Date()) : '';
  return packedAnswer(request, text);
}

function isKnown({ config }: XtreamPartner, { query }: ReceivedRequest): boolean {
  return query.get('username') === config.username && query.get('password') === config.password;
}

function apiAnswer(partner: XtreamPartner, request: ReceivedRequest): Answer {
  const { account, serverInfo, lists } = partner;
  const isCustomer = isKnown(partner, request);
  const action = request.query.get('action');
  // Panels refuse with a success, and answer what they don't know in the same way.
  const whole = { user_info: isCustomer ? account : { auth: 0 }, server_info: serverInfo };
  const content = isCustomer && action !== null ? (lists[action] ?? whole) : whole;
  const isSentAsIs = typeof content === 'string' || content instanceof Uint8Array;
  return packedAnswer(request, isSentAsIs ? content : JSON.stringify(content));
}
