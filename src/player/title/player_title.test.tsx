/*
 * Renders an episode with a long right-to-left name into a box of 160 px and checks where its
 * first word lands.
 */
import { expect, test } from 'vitest';
import { ThemeScope } from '../../orvy_design/theme/theme_scope.tsx';
import { placeOf } from '../../platform/testing/place_of.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { requestFor } from '../testing/player_stage.ts';
import { PlayerTitle } from './player_title.tsx';

const { host, render } = testRoot();

test('a long Arabic name of an episode keeps its beginning', () => {
  host.style.width = '160px';
  const episodeTitle = 'رحلة البحث عن الكنز المفقود في المدينة';
  const identity = {
    provider: 'tmdb',
    mediaType: 'episode',
    contentId: 'tv:1',
    seasonNumber: 2,
    episodeNumber: 5,
  };
  render(
    <ThemeScope isTvLayout={false}>
      <PlayerTitle request={requestFor('stream', { identity, episodeTitle })} />
    </ThemeScope>,
  );
  // Arabic starts at the right, so the first word has to end within the host's right edge. One
  // pixel is left for rounding.
  expect(placeOf('رحلة', host).right).toBeLessThanOrEqual(host.getBoundingClientRect().right + 1);
});
