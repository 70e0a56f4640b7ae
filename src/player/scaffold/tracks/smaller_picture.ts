import type { MediaState } from '../../../platform/media/media_state.ts';
import { isSameSound } from './choose_tracks.ts';

/** Of what the line has just brought: it must also catch up, and is seldom as good all the time. */
const USED_SHARE = 0.7;

/** The ids of a picture and its sound. */
export interface Quality {
  readonly video: string;
  readonly audio?: string;
}

/**
 * The best quality for a line that brings only a share of what plays; none where no smaller one is there. All that
 * every engine tells of them is their size, which shrinks a little faster than what must be loaded.
 */
export function smallerPicture(
  { hasParts, tracks: { video, audio } }: Pick<MediaState, 'hasParts' | 'tracks'>,
  share: number,
): Quality | undefined {
  const shown = video.find(({ isSelected }) => isSelected)?.pixels;
  // Of a stream in one piece all pictures come, shown or not.
  if (!hasParts || !shown) return undefined;
  const smaller = video
    .filter(({ pixels = Infinity }) => pixels < shown)
    .toSorted((one, other) => other.pixels! - one.pixels!);
  const fitting = smaller.find(({ pixels }) => pixels! <= shown * share * USED_SHARE);
  const picture = fitting ?? smaller.at(-1);
  if (!picture) return undefined;
  const heard = audio.find(({ isSelected }) => isSelected);
  if (!heard) return { video: picture.id };
  // Where each picture has its own sound, that of another one would come with all of its picture. Some lists also
  // have a sound alone, before or after them.
  const sounds = audio.filter((sound) => isSameSound(sound, heard));
  const steps = video.indexOf(picture) - video.findIndex(({ isSelected }) => isSelected);
  const sound = sounds[sounds.indexOf(heard) + steps] ?? heard;
  return { video: picture.id, audio: sound.id };
}
