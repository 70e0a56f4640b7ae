import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';

/** No files: a playlist from the net could name those of this device. */
const PROTOCOLS = ['udp', 'rtp', 'tcp', 'tls', 'data', 'http', 'https', 'crypto'];

const DEMUXER_OPTIONS = [
  'seg_max_retry=5',
  'allowed_extensions=ALL',
  // Newer versions also judge the names of parts, and would play each as a film of its own.
  'extension_picky=0',
  `protocol_whitelist=[${PROTOCOLS.join(',')}]`,
].join(',');

/**
 * Else a part of a film that is refused once would be skipped. After a time-out the engine drops the rest of a part,
 * and a connection that is kept would bring that in place of the next one.
 */
const PATIENT_DEMUXER_OPTIONS = [
  DEMUXER_OPTIONS,
  'reconnect_on_network_error=1',
  'reconnect_on_http_error=[403,429,5xx]',
  'reconnect_delay_max=3',
  'timeout=15000000',
  'http_persistent=0',
].join(',');

/**
 * Where a list comes without its length, its end looks like a lost connection. The stream's own options count for
 * lists and parts, too, and would ask for it again and again.
 */
const LIVE_DEMUXER_OPTIONS = `${DEMUXER_OPTIONS},reconnect=0`;

const LIVE_OPTIONS = {
  'stream-lavf-o':
    'reconnect=1,reconnect_streamed=1,reconnect_on_network_error=1,reconnect_delay_max=5',
  'network-timeout': '30',
  'cache-pause-wait': '4',
  'cache-pause-initial': 'yes',
  'cache-on-disk': 'no',
  // Else what was shown fills the room of what is to come, and nobody can go back there.
  'demuxer-donate-buffer': 'no',
  'force-seekable': 'yes',
};

const ON_DEMAND_OPTIONS = {
  'stream-lavf-o': '',
  'network-timeout': '5',
  'cache-pause-wait': '1',
  'cache-pause-initial': 'no',
  'cache-on-disk': 'yes',
  'force-seekable': 'no',
};

/** No other stream could take its place, and some panels take long to put it together. */
const PAST_PROGRAMME_OPTIONS = { ...ON_DEMAND_OPTIONS, 'network-timeout': '15' };

interface OpeningChoices {
  readonly useSoftware: boolean;
  /** Skips what a channel has already shown. */
  readonly restartAtLiveEdge: boolean;
}

/** What the engine is told for one opening. */
export function engineOptions(
  request: PlaybackRequest,
  { useSoftware, restartAtLiveEdge }: OpeningChoices,
): Readonly<Record<string, string>> {
  const isAtEdge = restartAtLiveEdge && isHlsStream(request);
  const liveDemuxer = isAtEdge
    ? `${LIVE_DEMUXER_OPTIONS},live_start_index=-1`
    : LIVE_DEMUXER_OPTIONS;
  return {
    ...optionsOfKind(request),
    'demuxer-lavf-o': request.isLive ? liveDemuxer : PATIENT_DEMUXER_OPTIONS,
    // Each subtitle tells by its letters where it begins. Later this holds for none that are loaded.
    'sub-ass-force-style': 'Encoding=-1',
    // Copied back, because the picture is drawn by ourselves.
    hwdec: useSoftware ? 'no' : 'auto-copy',
  };
}

function optionsOfKind(request: PlaybackRequest): Readonly<Record<string, string>> {
  if (request.isLive) return LIVE_OPTIONS;
  return isPastProgramme(request) ? PAST_PROGRAMME_OPTIONS : ON_DEMAND_OPTIONS;
}

/** Only films and episodes were chosen among several streams. */
export function isPastProgramme({ isLive, candidateId }: PlaybackRequest): boolean {
  return !isLive && candidateId === undefined;
}

function isHlsStream({ protocol, url }: PlaybackRequest): boolean {
  return protocol === 'hlsManifest' || url.path.toLowerCase().endsWith('.m3u8');
}
