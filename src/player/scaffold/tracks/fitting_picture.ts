import type { MediaState } from '../../../platform/media/media_state.ts';
import { isSameSound } from './choose_tracks.ts';

/** The ids of a picture and its sound. */
export interface Quality {
  readonly video: string;
  readonly audio?: string;
}

/**
 * The best quality for a line that can carry so many times what plays, or a share of it; none where that plays. All
 * that every engine tells of them is their size, which changes a little faster than what must be loaded.
 */
export function fittingPicture(
  { hasParts, tracks: { video, audio } }: Pick<MediaState, 'hasParts' | 'tracks'>,
  times: number,
): Quality | undefined {
  const shown = video.find(({ isSelected }) => isSelected)?.pixels;
  // Of a stream in one piece all pictures come, shown or not.
  if (!hasParts || !shown) return undefined;
  const pictures = video
    .filter(({ pixels }) => pixels)
    .toSorted((one, other) => other.pixels! - one.pixels!);
  const picture = pictures.find(({ pixels }) => pixels! <= shown * times) ?? pictures.at(-1)!;
  if (picture.pixels === shown) return undefined;
  const heard = audio.find(({ isSelected }) => isSelected);
  if (!heard) return { video: picture.id };
  // Where each picture has its own sound, that of another one would come with all of its picture. Some lists also
  // have a sound alone, before or after them.
  const sounds = audio.filter((sound) => isSameSound(sound, heard));
  const steps = video.indexOf(picture) - video.findIndex(({ isSelected }) => isSelected);
  const sound = sounds[sounds.indexOf(heard) + steps] ?? heard;
  return { video: picture.id, audio: sound.id };
}
