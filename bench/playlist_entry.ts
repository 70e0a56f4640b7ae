/** Two channels, five films and three episodes in ten. */
export function playlistEntry(number: number): string {
  // The last digit picks the kind: 41 is a channel, 42 a film and 47 an episode, S02E23, since 47
  // % 24 is 23.
  const place = number % 10;
  const [title, group, path] =
    place < 2
      ? [`FR| Chaîne ${number} HD`, 'FR| GENERAL', `live/anna/lamp/${number}.ts`]
      : place < 7
        ? [`Le film numéro ${number} (2011) 1080p`, 'FILMS VF', `movie/anna/lamp/${number}.mkv`]
        : [`La série S02E${number % 24}`, 'SERIES VF', `series/anna/lamp/${number}.mp4`];
  // Ends with a line break, so that entries can be joined with nothing between.
  return (
    `#EXTINF:-1 tvg-id="channel${number}.example" tvg-name="${title}" ` +
    `tvg-logo="http://pictures.example/${number}.png" group-title="${group}",${title}\n` +
    `http://panel.example:8080/${path}\n`
  );
}
