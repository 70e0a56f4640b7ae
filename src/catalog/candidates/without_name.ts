/** "The.Lamp.2021." and "Salt.Road.S01E02." before what a release has. */
const NAME_OF_RELEASE = /(?<!\S)\S*?[._](?:(?:19|20)\d\d|S\d+E\d+)[._](?=\S)/gi;
const DOT_BETWEEN_WORDS = /(?<=\S)(?:(?<!\d)\.|\.(?!\d))(?=\S)/g;

/** What an addon writes, without the names of releases. One long word wouldn't fit any line. */
export function withoutName(label: string): string {
  return label.replace(NAME_OF_RELEASE, '').replace(DOT_BETWEEN_WORDS, ' ');
}
