interface GuideChannel {
  readonly name: string;
  readonly guideId?: string;
}

const HOUR_MS = 3_600_000;
const HOURS_BEFORE = 24;
const HOURS_AFTER = 48;
const TITLES = ['The News', 'Le journal de l&apos;heure', 'Salt &amp; Wind', 'Café du Port'];

/** An XMLTV guide around a time, with the faults that real ones have. */
export function guideText(channels: readonly GuideChannel[], now: Date): string {
  const firstHour = Math.floor(now.getTime() / HOUR_MS) - HOURS_BEFORE;
  const hours = Array.from({ length: HOURS_BEFORE + HOURS_AFTER }, (_, hour) => firstHour + hour);
  return [
    '\uFEFF<?xml version="1.0" encoding="ISO-8859-1"?>',
    '<!DOCTYPE tv SYSTEM "xmltv.dtd">',
    '<tv generator-info-name="Harbour &copy; Guides">',
    '<!-- <channel id="old.example"><display-name>Old</display-name></channel> -->',
    ...channels.map(channelText),
    ...channels.flatMap((channel, index) =>
      hours.map((hour) => programmeText(channel, hour, TITLES[(hour + index) % TITLES.length])),
    ),
    // A channel without a single time, and programmes of one that the guide doesn't know.
    '<channel id="silent.example"></channel>',
    `<programme start="${timeText(firstHour)}" stop="" channel="silent.example"><title>?</title></programme>`,
    '</tv>',
    '<!-- 0.42 s -->',
  ].join('\r\n');
}

/** The wrong end tag and the bare "&" are meant. */
function channelText({ name, guideId }: GuideChannel): string {
  return `  <channel id=" ${guideId} ">
    <display-name lang="en">${name}</display-name>
    <display-name>${name} & more</name>
    <icon src="http://logos.example/?a=1&b=2" />
  </channel>`;
}

function programmeText({ guideId }: GuideChannel, hour: number, title = ''): string {
  return `  <programme start="${timeText(hour)}" stop="${timeText(hour + 1)}" channel="${guideId}">
    <title lang="en"></title>
    <title lang="fr">${title}</titel>
    <desc><![CDATA[With <guests> & music]]>, live&nbsp;from the quay</desc>
    <credits><actor role="Host">Ada <3</actor></credits>
    <category>Magazine</category>
    <category>Local</category>
    <episode-num system="onscreen">S01E${hour % 24}</episode-num>
    <star-rating><value>4/5</value></star-rating>
    <rating system="CSA"><value>-10</value></rating>
  </programme>`;
}

/** Written in the time of a zone one hour ahead. */
function timeText(hour: number): string {
  const digits = new Date((hour + 1) * HOUR_MS).toISOString().replace(/\D/g, '');
  return `${digits.slice(0, 14)} +0100`;
}
