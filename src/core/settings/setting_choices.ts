/*
 * Names the values that the choice settings can take, each set once as a runtime enumeration and
 * once as the type of its values.
 */
import { enumeration, type ValueOf } from '../enumeration/enumeration.ts';

export const PlayerDecoderPreference = enumeration('PlayerDecoderPreference', [
  'auto',
  'forceHardware',
  'forceSoftware',
]);
export type PlayerDecoderPreference = ValueOf<typeof PlayerDecoderPreference>;

/**
 * The text beside a value is its text form. choiceField reads a text it can't match as the
 * fallback, so changing one drops choices already stored.
 */
export const SubtitleMode = enumeration('SubtitleMode', {
  off: 'off',
  uiOnForeignAudio: 'ui_on_foreign_audio',
});
export type SubtitleMode = ValueOf<typeof SubtitleMode>;

export const DefaultVideoFit = enumeration('DefaultVideoFit', ['fit', 'zoom', 'stretch']);
export type DefaultVideoFit = ValueOf<typeof DefaultVideoFit>;

export const NextEpisodeTiming = enumeration('NextEpisodeTiming', {
  end: 'end',
  beforeEnd: 'before_end',
});
export type NextEpisodeTiming = ValueOf<typeof NextEpisodeTiming>;

export const LiveDefaultView = enumeration('LiveDefaultView', ['channels', 'guide']);
export type LiveDefaultView = ValueOf<typeof LiveDefaultView>;
