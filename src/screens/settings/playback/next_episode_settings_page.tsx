/*
 * Lets people choose when the next episode starts and, if that is before the end, how long before.
 * The choice is worked out from the settings on each render and turned back into settings when
 * saved, so no state is kept here. The chips come and go with the choice "beforeEnd" and save
 * their offset as a field of its own.
 */
import { EpisodeEndOffset } from '../../../core/settings/episode_end_offset.ts';
import type { OrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ChipButton } from '../../../orvy_design/controls/chip_button.tsx';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { ChoiceGroup } from '../../../orvy_design/rows/choice_group.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { sameValue } from '../../../platform/providers/same_value.ts';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import { useAppSettings, useSettingsChange } from '../use_app_settings.ts';
import { NextEpisodeChoice } from './next_episode_choice.ts';
import styles from './next_episode_settings_page.module.css';

/**
 * Shown in this order, seconds before percentages. No offset may stand here twice, as its
 * formatted text is the key and the focus id of its chip.
 */
const USUAL_OFFSETS: readonly EpisodeEndOffset[] = [
  { value: 15, isPercent: false },
  { value: 30, isPercent: false },
  { value: 60, isPercent: false },
  { value: 90, isPercent: false },
  { value: 120, isPercent: false },
  { value: 3, isPercent: true },
  { value: 5, isPercent: true },
];

export function NextEpisodeSettingsPage() {
  const texts = useTexts();
  const { settings: words } = texts;
  const settings = useAppSettings();
  const { save } = useSettingsChange();
  // Also decides below whether the chips are shown, so they appear as soon as the saved settings
  // come back with "beforeEnd".
  const choice = NextEpisodeChoice.of(settings);
  // Keyed by the choices themselves, so a new choice needs an entry here as well as a label.
  const details = {
    atEnd: words.atEndDetail,
    beforeEnd: words.beforeEndDetail,
    off: words.neverNextDetail,
  };
  return (
    <SettingsSubpageScaffold
      title={words.nextEpisode}
      description={words.nextEpisodeDescription}
      backLabel={words.playback}
    >
      <SectionCard>
        <ChoiceGroup
          options={NextEpisodeChoice.values.map((value) => ({
            value,
            label: NextEpisodeChoice.label(texts, value),
            description: details[value],
          }))}
          selected={choice}
          onChanged={(chosen) => save(NextEpisodeChoice.settingsOf(chosen))}
        />
      </SectionCard>
      {choice === 'beforeEnd' && (
        <OffsetChips
          texts={texts}
          offset={settings.nextEpisodeOffset}
          onChanged={(nextEpisodeOffset) => save({ nextEpisodeOffset })}
        />
      )}
    </SettingsSubpageScaffold>
  );
}

interface OffsetChipsProps {
  readonly texts: OrvyL10n;
  readonly offset: EpisodeEndOffset;
  readonly onChanged: (offset: EpisodeEndOffset) => void;
}

function OffsetChips({ texts, offset, onChanged }: OffsetChipsProps) {
  const isTv = useIsTvLayout();
  // Compared by value, since the offset from the settings need not be the same object as the one
  // in the list.
  const isUsual = USUAL_OFFSETS.some((usual) => sameValue(usual, offset));
  // An offset that isn't usual, such as 45 seconds, gets an eighth chip at the end. Without it no
  // chip would be selected. Once a usual one is chosen, the extra chip is gone.
  const offsets = isUsual ? USUAL_OFFSETS : [...USUAL_OFFSETS, offset];
  // The chips form one radio group under their heading, and only the one equal to the current
  // offset is selected. Choosing a chip hands its whole offset up, with number and unit together,
  // so 5 seconds and 5 percent can't be mixed up.
  return (
    <section aria-label={texts.settings.howLongBefore} className={styles.offsets}>
      <h2>{texts.settings.howLongBefore}</h2>
      <div role="radiogroup" className={styles.chips}>
        {offsets.map((each) => (
          <ChipButton
            key={EpisodeEndOffset.format(each)}
            focusId={`next-episode:${EpisodeEndOffset.format(each)}`}
            label={offsetLabel(each)}
            isSelected={sameValue(each, offset)}
            isTvStyle={isTv}
            onSelected={() => onChanged(each)}
          />
        ))}
      </div>
    </section>
  );
}

/** "45 s", "2 min" or "5 %", which both languages write alike. */
function offsetLabel({ value, isPercent }: EpisodeEndOffset): string {
  if (isPercent) return `${value} %`;
  // Only whole minutes are written as such: 60 gives "1 min" and 120 "2 min", but 90 stays "90 s".
  // The lower bound keeps 0, which 60 divides too, at "0 s".
  return value >= 60 && value % 60 === 0 ? `${value / 60} min` : `${value} s`;
}
