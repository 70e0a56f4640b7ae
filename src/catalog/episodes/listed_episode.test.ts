/*
 * Checks when the head of a source's own episode list may simply play next, and when
 * nextListedEpisode must give nothing. Each request holds the fifth episode and lists one entry,
 * so the outcome is that entry's id or undefined.
 */
import { expect, test } from 'vitest';
import { candidateOf } from '../candidates/testing/candidate_of.ts';
import { PlaybackRequest } from '../playback/playback_request.ts';
import { nextListedEpisode } from './listed_episode.ts';

const series = { provider: 'tmdb', mediaType: 'episode', contentId: 'tv:1', seasonNumber: 1 };

/** The fifth episode, whose source lists the one with that number next. */
const fifth = (listed: number, label = 'Salt Road S01E05', isOtherVersion = false) => ({
  ...PlaybackRequest.fromCandidate(
    candidateOf('5', {
      label,
      seriesId: 1,
      episodes: [
        { ...candidateOf(`${listed}`), seasonNumber: 1, episodeNumber: listed, isOtherVersion },
      ],
    }),
  ),
  identity: { ...series, episodeNumber: 5 },
});

// The two numbers are what fifth lists and what its label holds. Behind "S01E05", "-E06" makes 6
// the last episode held, so 7 follows; in " - 6 Feet" a space parts hyphen and digit, so 5 stays
// the last.
test.each([
  ['the very next one', fifth(6), '6'],
  ['one after another that is missing', fifth(7), undefined],
  ['the one behind two in one', fifth(7, 'Salt Road S01E05-E06 VF'), '7'],
  ['the one behind two in one', fifth(7, 'Salt Road S01E05-06'), '7'],
  ['one behind a name with a number', fifth(7, 'Salt Road S01E05 - 6 Feet'), undefined],
  ['one that it only has in another version', fifth(6, undefined, true), undefined],
  ['one in a version that plays for want of a better', { ...fifth(6), isStopgap: true }, undefined],
  ['whatever comes, for a guest', { ...fifth(7), identity: undefined }, '7'],
])('a list of episodes leads to %s', (_, request, id) => {
  expect(nextListedEpisode(request)?.id).toBe(id);
});
