import { isHeading } from '../../../sources/offer/channel_name.ts';

/** Where a remote begins among channels: at the present one, else behind the heading of the group. */
export function firstToChoose<Channel extends Parameters<typeof isHeading>[0]>(
  channels: readonly Channel[],
  isCurrent: (channel: Channel) => boolean,
): number {
  const current = channels.findIndex(isCurrent);
  if (current !== -1) return current;
  return Math.max(
    channels.findIndex((channel) => !isHeading(channel)),
    0,
  );
}
