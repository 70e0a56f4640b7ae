import { gzipSync } from 'node:zlib';
import { channels } from '../media/playlist.ts';
import type { StandInServer } from '../stand_in_server.ts';
import { guideText } from './guide_document.ts';

export interface GuidesPartner {
  readonly server: StandInServer;
  /** The guide of the playlist's channels, as of the moment somebody asks. */
  readonly guideUrl: string;
  /** The same packed as a file, and once more on its way. */
  readonly packedGuideUrl: string;
}

export function startGuides(server: StandInServer): GuidesPartner {
  server
    .serve('/guide.xml', () => ({
      headers: { 'content-type': 'application/xml' },
      body: guideText(channels, new Date()),
    }))
    .serve('/guide.xml.gz', () => ({
      headers: { 'content-type': 'application/gzip', 'content-encoding': 'gzip' },
      body: gzipSync(gzipSync(guideText(channels, new Date()))),
    }));
  return {
    server,
    guideUrl: `${server.origin}/guide.xml`,
    packedGuideUrl: `${server.origin}/guide.xml.gz`,
  };
}
