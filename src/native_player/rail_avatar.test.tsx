/*
 * Puts a profile avatar into the side rail of a real document and captures it twice, the second
 * time with the rail taken away. The first capture has to write one picture and set the path, the
 * second has to leave both as they are, and another profile has to clear the path.
 */
import { expect, test } from 'vitest';
import { hostProvider } from '../core/environment/host_provider.ts';
import { timerProvider } from '../core/environment/timer.ts';
import { selectedProfileIdProvider } from '../core/session/selected_profile_id.ts';
import { TvSideNav } from '../orvy_design/shells/tv/tv_side_nav.tsx';
import type { Host } from '../platform/host/host.ts';
import { overrideValue, ProviderContainer } from '../platform/providers/providers.ts';
import { testRoot } from '../platform/testing/test_root.ts';
import { ProfileAvatar } from '../screens/profiles/profile_avatar.tsx';
import { captureRailAvatar, railAvatarPathProvider } from './rail_avatar.ts';

const { render } = testRoot();

test('who watches is pictured for a player outside of the app; the last picture stays until somebody else does', async () => {
  const written: (readonly [string, Uint8Array])[] = [];
  const files = {
    folders: async () => ({ support: '/orvy' }),
    write: async (path: string, content: Uint8Array) => void written.push([path, content]),
  };
  const host = { files } as unknown as Host;
  const providers = new ProviderContainer({
    overrides: [
      overrideValue(hostProvider, host),
      // A busy machine may take longer than the player would wait.
      overrideValue(timerProvider, () => () => undefined),
    ],
  });
  const avatar = <ProfileAvatar profile={{ name: 'Anna', avatarKey: '' }} size={32} />;
  render(<TvSideNav destinations={[]} isExpanded={false} profileElement={avatar} />);
  await captureRailAvatar(providers);
  // Empties the document, so the next capture finds no svg to draw and returns without a path.
  render(null);
  await captureRailAvatar(providers);

  expect(providers.read(railAvatarPathProvider)).toBe('/orvy/orvy_rail_avatar.png');
  const [[, png] = []] = written;
  // Two captures, one write: the second one ended before it came to the file.
  expect(written).toHaveLength(1);
  const picture = await createImageBitmap(new Blob([png!.slice()]));
  // The avatar is 32 wide and drawn at a pixel ratio of 2, hence 64 each way.
  expect([picture.width, picture.height]).toEqual([64, 64]);
  // The path's notifier watches this id, so a new one builds its state anew as undefined.
  providers.read(selectedProfileIdProvider.notifier).select('ben');
  expect(providers.read(railAvatarPathProvider)).toBeUndefined();
});
