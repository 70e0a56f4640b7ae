/*
 * Reads two facts from one log line of the media engine and keeps no state: the HTTP status of a
 * refused request, and whether a decoder complains at a level other than warn.
 */
import type { MediaLogLine } from '../../../platform/host/media.ts';

const HTTP_ERROR = /HTTP error (\d{3})/;

/** The status with which a server refused an opening. */
export function httpStatusIn({ prefix, text }: MediaLogLine): number | undefined {
  const status = prefix === 'ffmpeg' ? HTTP_ERROR.exec(text)?.[1] : undefined;
  return status === undefined ? undefined : Number(status);
}

export function isSevereDecoderLine({ prefix, level }: MediaLogLine): boolean {
  const isOfDecoder = prefix === 'vd' || prefix.startsWith('vd-') || prefix === 'ffmpeg/video';
  return isOfDecoder && level !== 'warn';
}
