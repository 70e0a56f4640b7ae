import { expect, test } from 'vitest';
import { channelFor, PlayerStage } from '../../testing/player_stage.ts';

const tracks = (audio = 1, subtitle = 0) => ({
  'track-list': [
    { type: 'audio', id: 1, lang: 'fre', selected: audio === 1 },
    { type: 'audio', id: 2, lang: 'eng', selected: audio === 2 },
    { type: 'sub', id: 1, lang: 'eng', selected: subtitle === 1 },
  ],
});

const FIRST_PICTURE = { 'time-pos': 0.1, seeking: false };

const choices = (stage: PlayerStage) =>
  stage.commands.splice(0).filter((command) => /^set [as]id/.test(command));

test('tracks follow the settings until the viewer chooses, and a restart keeps the choice', async () => {
  const stage = new PlayerStage(channelFor('1.ts'));
  // Earlier the engine could stand still for good.
  await stage.tell(tracks());
  expect(stage.openings[0]?.options).toMatchObject({ alang: 'en,eng' });
  expect(choices(stage)).toEqual([]);
  await stage.tell(FIRST_PICTURE);
  expect(choices(stage)).toEqual(['set aid 2']);
  await stage.tell(tracks(2));
  expect(choices(stage)).toEqual([]);

  stage.player.tracks.selectAudioTrack('1');
  await stage.tell(tracks(1));
  expect(choices(stage)).toEqual(['set aid 1', 'set sid 1']);
  await stage.tell(tracks(1, 1));
  stage.player.tracks.selectSubtitleTrack('no');
  await stage.tell(tracks(1, 0));
  expect(choices(stage)).toEqual(['set sid no']);

  await stage.player.openPlayback({ restartAtLiveEdge: true });
  expect(stage.openings[1]?.options).toMatchObject({ sid: 'no' });
  await stage.tell({ ...tracks(2, 1), ...FIRST_PICTURE });
  expect(choices(stage)).toEqual(['set aid 1', 'set sid no']);
  await stage.player.openPlayback();
  await stage.tell({ ...tracks(1, 0), ...FIRST_PICTURE });
  expect(choices(stage)).toEqual(['set aid 2']);
});

test('subtitles that nobody wants are off from the first picture, and chosen ones are there again', async () => {
  const stage = new PlayerStage(channelFor('1.ts'), { subtitleMode: 'off' });
  await stage.tell({ ...tracks(), ...FIRST_PICTURE });
  stage.player.tracks.selectSubtitleTrack('1');
  await stage.player.openPlayback({ restartAtLiveEdge: true });
  stage.player.decoding.fallBackToSoftwareDecoding('test');
  await stage.settle();
  await stage.player.openPlayback();
  stage.player.changeInputs({ ...stage.player.inputs, subtitleMode: 'uiOnForeignAudio' });
  await stage.player.openPlayback();
  expect(stage.openings.map(({ options }) => options?.sid)).toEqual(['no', '1', '1', 'no', 'auto']);
});
