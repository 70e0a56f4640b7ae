/*
 * Turns the choices for video fit and decoder into labelled options, in the order of their
 * enumerations, for the pages that offer them.
 */
import {
  DefaultVideoFit,
  PlayerDecoderPreference,
} from '../../../core/settings/setting_choices.ts';
import type { OrvyL10n } from '../../../core/texts/orvy_l10n.ts';

export function videoFitLabel({ settings }: OrvyL10n, fit: DefaultVideoFit): string {
  // The value is itself the key of its text, so a new fit needs a text of its name and another
  // ending in Detail.
  return settings[fit];
}

export function videoFitOptions(texts: OrvyL10n) {
  const { settings } = texts;
  return DefaultVideoFit.values.map((value) => ({
    value,
    label: videoFitLabel(texts, value),
    description: settings[`${value}Detail`],
  }));
}

export function decoderOptions({ settings }: OrvyL10n) {
  // As const keeps the pairs as tuples, so label and description can be taken apart by position
  // below.
  const words = {
    auto: [settings.decoderAuto, settings.decoderAutoDetail],
    forceHardware: [settings.decoderHardware, settings.decoderHardwareDetail],
    forceSoftware: [settings.decoderSoftware, settings.decoderSoftwareDetail],
  } as const;
  return PlayerDecoderPreference.values.map((value) => {
    const [label, description] = words[value];
    return { value, label, description };
  });
}
