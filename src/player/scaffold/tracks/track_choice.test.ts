/*
 * Plays films and channels on a staged engine and checks which tracks they are opened with and
 * which are switched later. A load gives back the track options of that opening, while later
 * changes show up as recorded set commands. The track list is told again after a choice, since the
 * stage's engine only knows what it is told. Between them the tests cover how long a viewer's
 * choice lasts, when a channel must be opened anew, and what happens to tracks that arrive late.
 */
import { expect, test } from 'vitest';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { channelFor, PlayerStage, requestFor } from '../../testing/player_stage.ts';
import type { PlayerInputs } from '../player_inputs.ts';

/**
 * The arguments are the ids of the selected sound and subtitles; 0 matches no id, so nothing is
 * selected.
 */
const tracks = (audio = 0, subtitle = 0) => ({
  'track-list': [
    { type: 'audio', id: 1, lang: 'fre', selected: audio === 1 },
    { type: 'audio', id: 2, lang: 'eng', selected: audio === 2 },
    { type: 'sub', id: 1, lang: 'eng', default: true, selected: subtitle === 1 },
  ],
});

const FIRST_PICTURE = { 'time-pos': 0.1, seeking: false };

/**
 * Splicing empties the record, other commands included, so each call tells only what came since
 * the one before.
 */
const choices = (stage: PlayerStage) =>
  stage.commands.splice(0).filter((command) => /^set ([as]id|sub-visibility)/.test(command));

test('tracks follow the settings until the viewer chooses, and a stream that is opened anew keeps the choice', async () => {
  const stage = new PlayerStage(requestFor('1.mkv'));
  // The English sound suits the wishes here, so the English subtitles stay off although they are
  // marked as default.
  expect(await stage.load(tracks())).toEqual({ aid: '2', sid: 'no' });
  await stage.tell({ ...tracks(2), ...FIRST_PICTURE });
  expect(choices(stage)).toEqual([]);

  stage.player.tracks.selectAudioTrack('1');
  await stage.tell(tracks(1));
  // A foreign sound brings the subtitles along: the viewer chose only the audio, and the subtitles
  // are worked out again for it.
  expect(choices(stage)).toEqual(['set aid 1', 'set sid 1']);
  await stage.tell(tracks(1, 1));
  stage.player.tracks.selectSubtitleTrack('no');
  await stage.tell(tracks(1, 0));
  expect(choices(stage)).toEqual(['set sid no']);

  await stage.player.openPlayback();
  // By the settings, a French sound would bring subtitles 1, so "no" shows that the viewer's own
  // choice was kept.
  expect(await stage.load(tracks())).toEqual({ aid: '1', sid: 'no' });
  expect(stage.player.view.chosenTracks).toEqual({ audio: '1', subtitle: 'no' });
  stage.player.decoding.fallBackToSoftwareDecoding('test');
  await stage.settle();
  expect(await stage.load(tracks())).toEqual({ aid: '1', sid: 'no' });
  await stage.tell({ ...tracks(1), ...FIRST_PICTURE });
  expect(choices(stage)).toEqual([]);

  // Another film starts from the settings again, with neither of the two choices.
  await stage.player.playInstead(requestFor('2.mkv'));
  expect(await stage.load(tracks())).toEqual({ aid: '2', sid: 'no' });
});

/**
 * Leaves the stage with the French sound chosen by the viewer. The settings alone would give 2, so
 * a later load tells by its aid whether the choice was kept.
 */
async function playInFrench(request: PlaybackRequest, inputs: Partial<PlayerInputs> = {}) {
  const stage = new PlayerStage(request, inputs);
  await stage.load(tracks());
  await stage.tell({ ...tracks(2), ...FIRST_PICTURE });
  stage.player.tracks.selectAudioTrack('1');
  await stage.settle();
  expect(await stage.load(tracks())).toMatchObject({ aid: '1' });
  return stage;
}

test('a stream that goes on from a new address keeps the chosen tracks', async () => {
  const film = requestFor('1.mkv');
  // Only the address differs; the rest of the request is the same film.
  const moved = { ...film, url: requestFor('2.mkv').url };
  const stage = await playInFrench(film, { onNextCandidate: async () => moved });
  stage.player.failures.failCandidate();
  expect(await stage.load(tracks())).toMatchObject({ aid: '1' });
  expect(stage.opened).toEqual(['1.mkv', '2.mkv']);
});

test('a channel that is tried again forgets which tracks were chosen', async () => {
  const stage = await playInFrench(channelFor('1.ts'));
  stage.player.failures.failCandidate();
  await stage.player.failures.retryAfterFailure();
  expect(await stage.load(tracks())).toMatchObject({ aid: '2' });
});

// The first episode's choice must not come back by way of the retry, even though the second one
// was refused before it could begin.
test('what another device keeps from playing begins without the tracks of what was over before', async () => {
  const identity = { provider: 'tmdb', mediaType: 'episode', contentId: '1' };
  const onNextEpisode = async () => requestFor('2.mkv', { identity });
  const episode = requestFor('1.mkv', { identity });
  const stage = await playInFrench(episode, { autoplay: false, onNextEpisode });
  await stage.tell({ duration: 600, 'time-pos': 600, 'eof-reached': true });
  // Only one call is rejected, so the retry gets through.
  stage.reports.onRequestChanged.mockRejectedValueOnce(new Error('Another device plays'));
  await stage.player.episodes.playNextEpisode();
  expect(stage.player.view.failure).toBe('refused');
  await stage.player.failures.retryAfterFailure();
  expect(await stage.load(tracks())).toMatchObject({ aid: '2' });
});

test('a channel is opened anew for another sound, of which it has nothing loaded', async () => {
  const stage = new PlayerStage(channelFor('1.ts'));
  await stage.load(tracks());
  await stage.tell({ ...tracks(2), ...FIRST_PICTURE });
  // Who presses twice means one.
  for (const id of ['1', '1']) stage.player.tracks.selectAudioTrack(id);
  await stage.settle();
  // The new opening carries the subtitles for the foreign sound as well, so no switch is needed
  // afterwards.
  expect(await stage.load(tracks())).toEqual({ aid: '1', sid: '1' });
  await stage.tell({ ...tracks(1, 1), ...FIRST_PICTURE });
  stage.player.tracks.selectAudioTrack('1');
  await stage.settle();
  // One opening at the start and one for both presses; choosing the sound that already plays adds
  // none.
  expect(stage.openings).toHaveLength(2);
});

test("a channel's likeliest subtitles are loaded all along, and others by opening it anew", async () => {
  const stage = new PlayerStage(channelFor('1.ts'));
  const list = (loaded?: number) => ({
    'track-list': [
      { type: 'audio', id: 1, lang: 'eng', selected: true },
      { type: 'sub', id: 1, lang: 'ger', selected: loaded === 1 },
      { type: 'sub', id: 2, lang: 'eng,eng', selected: loaded === 2 },
    ],
  });
  const isShown = () => stage.player.engine.state.tracks.subtitle.some((track) => track.isSelected);
  // The English subtitles are loaded but hidden, which is why the sid is set while the visibility
  // is off.
  expect(await stage.load(list())).toEqual({ aid: '1', 'sub-visibility': 'no', sid: '2' });
  await stage.tell({ 'sub-visibility': false, ...list(2), ...FIRST_PICTURE });
  expect(choices(stage)).toEqual([]);
  // The engine has track 2 selected, yet hidden subtitles must not count as selected for the
  // viewer.
  expect(isShown()).toBe(false);

  stage.player.tracks.selectSubtitleTrack('2');
  await stage.tell({ 'sub-visibility': true });
  expect(choices(stage)).toEqual(['set sid 2', 'set sub-visibility yes']);
  expect(isShown()).toBe(true);
  stage.player.tracks.selectSubtitleTrack('no');
  await stage.tell({ 'sub-visibility': false });
  // Switching off only hides them: no sid is sent, so they stay loaded and could be shown again at
  // once.
  expect(choices(stage)).toEqual(['set sub-visibility no']);
  expect(stage.openings).toHaveLength(1);

  // The German ones were never loaded, so this choice costs a second opening, and that one no
  // longer asks for hidden subtitles.
  stage.player.tracks.selectSubtitleTrack('1');
  await stage.settle();
  expect(stage.openings).toHaveLength(2);
  expect(await stage.load(list())).toEqual({ aid: '1', sid: '1' });
});

test("a channel's late captions are loaded once, but not shown before the viewer chooses them", async () => {
  const stage = new PlayerStage(channelFor('1.ts'));
  const sound = { type: 'audio', id: 1, selected: true };
  const captions = { type: 'sub', id: 1, default: true };
  await stage.load({ 'track-list': [sound] });
  await stage.tell({ 'track-list': [sound, captions], ...FIRST_PICTURE });
  // The list was without captions at the opening, so they are asked for as soon as they appear.
  // They have no language, and the first track serves as the likeliest.
  expect(choices(stage)).toEqual(['set sid 1']);
  // It can't play them.
  await stage.tell({ 'track-list': [sound, { ...captions, title: 'Late' }] });
  // The new title makes it a changed list, but this id was already asked for. Without that memory,
  // each change of the list would repeat the request.
  expect(choices(stage)).toEqual([]);
  await stage.tell({ 'track-list': [sound, { ...captions, selected: true }] });
  stage.player.tracks.selectSubtitleTrack('1');
  await stage.settle();
  // By now they are loaded, so the choice only has to make them visible and needs no new opening.
  expect(choices(stage)).toEqual(['set sid 1', 'set sub-visibility yes']);
  expect(stage.openings).toHaveLength(1);
});

test('a channel in several qualities loads none of them only for hidden subtitles, and is opened anew for those that are chosen', async () => {
  const stage = new PlayerStage(channelFor('1.m3u8'));
  // Two pictures, two sounds and two subtitles: with at least as many subtitles as pictures, each
  // quality is taken to have its own, and loading one could bring a whole further picture along.
  const list = [1, 2].flatMap((id) => ['video', 'audio', 'sub'].map((type) => ({ type, id })));
  const several = { 'file-format': 'hls', 'track-list': list };
  expect(await stage.load(several)).toMatchObject({ 'sub-visibility': 'no', sid: 'no' });
  await stage.tell({ 'sub-visibility': false, ...FIRST_PICTURE });
  // Who presses twice means one.
  for (const id of ['2', '2']) stage.player.tracks.selectSubtitleTrack(id);
  await stage.settle();
  expect(stage.openings).toHaveLength(2);
  expect(await stage.load(several)).toMatchObject({ sid: '2' });
});

test('a track that comes late is chosen once there is a picture, or the engine could stand still', async () => {
  const stage = new PlayerStage(channelFor('1.ts'));
  const [french, english] = tracks(1)['track-list'];
  await stage.load({ 'track-list': [french!] });
  await stage.tell(tracks(1));
  // The English sound suits the settings better, but no picture has been told yet, so the switch
  // has to wait.
  expect(choices(stage)).toEqual([]);
  await stage.tell(FIRST_PICTURE);
  expect(choices(stage)).toEqual(['set aid 2']);
  // It can't play it.
  await stage.tell({ 'track-list': [french!, { ...english!, title: 'Late' }] });
  // The track is still not selected, and the changed list must not lead to a second try.
  expect(choices(stage)).toEqual([]);
});

test('of several qualities of a sound the engine finds the best, but no description', async () => {
  const stage = new PlayerStage(requestFor('film.m3u8'), { interfaceLanguage: 'fr' });
  const sounds = ['fr-FR', 'en', 'fr-FR', 'en'].map((lang, index) => ({
    type: 'audio',
    id: index + 1,
    lang,
  }));
  const chosen = await stage.load({ 'file-format': 'hls', 'track-list': sounds });
  // Opening by language rather than by id leaves it to the engine which of the two French
  // qualities it takes.
  expect(chosen).toMatchObject({ alang: 'fr-FR' });
  const description = { type: 'audio', id: 5, lang: 'fr-FR', 'visual-impaired': true };
  await stage.tell({
    'track-list': [...sounds, { ...description, selected: true }],
    ...FIRST_PICTURE,
  });
  // The engine landed on the description, which weighs 2 more than a plain French sound, so the
  // first plain one replaces it.
  expect(choices(stage)).toEqual(['set aid 1']);
});

test("with an unknown sound the engine's subtitles stay, also when others are the default", async () => {
  const stage = new PlayerStage(requestFor('1.mkv'));
  const list = [
    { type: 'audio', id: 1, selected: true },
    { type: 'sub', id: 1, default: true },
    { type: 'sub', id: 2, default: true, selected: true },
  ];
  // The sound has neither language nor title, so nothing tells whether it is foreign, and the
  // subtitles are left to the engine.
  expect(await stage.load({ 'track-list': list })).toEqual({ aid: '1', sid: 'auto' });
  await stage.tell(FIRST_PICTURE);
  expect(choices(stage)).toEqual([]);
});

test("with an unknown sound, captions in a film's picture wait until they are chosen", async () => {
  const stage = new PlayerStage(requestFor('1.mkv'));
  const sound = { type: 'audio', id: 1, selected: true };
  await stage.load({ 'track-list': [sound] });
  const captions = { type: 'sub', id: 1, codec: 'eia_608', default: true };
  await stage.tell({ 'track-list': [sound, captions], ...FIRST_PICTURE });
  // A channel would load such captions hidden; a film sends nothing for them, even though they are
  // marked as default.
  expect(choices(stage)).toEqual([]);
});

test('subtitles that a film of parts lists are shown, however soon its list is read', async () => {
  const list = '#EXTM3U\n#EXT-X-MEDIA:TYPE=SUBTITLES,LANGUAGE="en",URI="en.m3u8"';
  const subtitles = 'WEBVTT\n\n00:01.000 --> 00:02.000\nHello';
  const stage = new PlayerStage(requestFor('film.m3u8'));
  const { host } = stage.player.inputs;
  // The film's address gets the list, and any other address gets the subtitle text.
  const send: typeof host.http.send = async ({ url }) => ({
    status: 200,
    url,
    headers: {},
    body: new Response(url.endsWith('film.m3u8') ? list : subtitles).body!,
  });
  stage.player.changeInputs({ ...stage.player.inputs, host: { ...host, http: { send } } });
  const sound = { type: 'audio', id: 1, lang: 'fre', selected: true };
  // The format is told before the tracks are loaded, so the list may be read before the sound is
  // known to be French.
  await stage.tell({ 'file-format': 'hls' });
  await stage.load({ 'track-list': [sound] });
  await stage.tell(FIRST_PICTURE);
  // The list is read through streams that the stage's clock does not drive, so the check is
  // repeated until the command has come.
  await expect.poll(() => stage.commands.at(-1)).toMatch(/^sub-add/);
});
