/** "1:05", and from one hour on "1:00:00". */
export function timeText(milliseconds: number): string {
  // Rounds down, so 3599999 ms count as 3599 seconds and read "59:59".
  const seconds = Math.floor(milliseconds / 1000);
  const hours = Math.floor(seconds / 3600);
  const parts = [Math.floor(seconds / 60) % 60, seconds % 60];
  if (hours > 0) parts.unshift(hours);
  // Only the first part goes without padding: an hour gives the parts 1, 0 and 0, and so
  // "1:00:00".
  return parts.map((part, index) => (index === 0 ? `${part}` : twoDigits(part))).join(':');
}

function twoDigits(value: number): string {
  return `${value}`.padStart(2, '0');
}
