/*
 * Parses a guide whose text is already at hand and stores it through the same `storeGuideSnapshot`
 * as the streaming download. The text becomes a tree of the known XMLTV elements, whose channels
 * and programmes go into the collector. The collector then hands over its programmes in a single
 * batch, so the whole guide is in memory at once.
 */
import { defineJob } from '../../../platform/jobs/job.ts';
import { attributeValue } from '../xmltv/attribute_value.ts';
import type { GuideCollector } from '../xmltv/guide_collector.ts';
import { parseXmltvTime } from '../xmltv/parse_xmltv_time.ts';
import { readXmlDocument, type XmlElement } from '../xmltv/read_xml_document.ts';
import { XMLTV_ELEMENTS } from '../xmltv/xmltv_event_parser.ts';
import type { GuideJobRequest, GuideJobResult } from './guide_job.ts';
import { storeGuideSnapshot } from './store_guide_snapshot.ts';

interface GuideDocumentJob extends GuideJobRequest {
  readonly text: string;
}

/** Reads a guide that was fetched as a whole, and stores it. */
export const parseGuideDocument = defineJob(
  'epg-document',
  (host, request: GuideDocumentJob): Promise<GuideJobResult> =>
    storeGuideSnapshot(host, request, async function* (collector) {
      // Has to finish before the programmes are taken, since there is just one `yield`.
      collectGuide(request.text, collector);
      yield collector.takeProgrammes();
    }),
);

function collectGuide(text: string, collector: GuideCollector): void {
  const document = readXmlDocument(text, XMLTV_ELEMENTS);
  for (const channel of document.all('channel')) {
    const names = channel.children.filter(({ name }) => name === 'display-name');
    // A channel without an id is still passed on, with an empty one.
    const id = attributeValue(channel.tag, 'id') ?? '';
    collector.addChannel(
      id,
      names.map((name) => name.text),
    );
  }
  for (const programme of document.all('programme')) {
    // The text comes from the nested `value` if there is one, else from `rating` itself: both
    // `<rating><value>12</value></rating>` and `<rating>12</rating>` give "12".
    const rating = programme.child('rating');
    collector.addProgramme({
      channelKey: (attributeValue(programme.tag, 'channel') ?? '').trim(),
      startMs: parseXmltvTime(attributeValue(programme.tag, 'start') ?? ''),
      endMs: parseXmltvTime(attributeValue(programme.tag, 'stop') ?? ''),
      title: textOf(programme.child('title')) ?? '',
      description: textOf(programme.child('desc')),
      genre: textOf(programme.child('category')),
      episode: textOf(programme.child('episode-num')),
      rating: textOf(rating?.child('value') ?? rating),
    });
  }
}

function textOf(element: XmlElement | undefined): string | undefined {
  // An element that is absent, empty or only white space gives undefined; for a title the caller
  // turns that into an empty string.
  return element?.text.trim() || undefined;
}
