/*
 * Lets people choose an audio language from a short list, or search all known ones. The typed text
 * alone decides which list is shown: blank text gives the usual languages with a row for no choice
 * on top, other text gives the matches or a note that there are none. The choice itself belongs to
 * the parent, which gets a code, or undefined for the first row.
 */
import search from '@material-symbols/svg-400/rounded/search.svg';
import { useState } from 'react';
import { platformLocaleProvider } from '../../../core/environment/platform_locale.ts';
import { normalizeLanguageCode } from '../../../core/languages/language_names.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ChoiceGroup } from '../../../orvy_design/rows/choice_group.tsx';
import { LabelNote } from '../../../orvy_design/rows/label_note.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { OrvyTextField } from '../../../orvy_design/text_field/orvy_text_field.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import { ownLanguageProvider } from '../../../titles/language/viewer_language.ts';
import styles from './audio_language_picker.module.css';
import { findLanguages, type FoundLanguage, namedLanguage } from './find_languages.ts';

/**
 * Limits the matches only, which come best first, so the cut drops the weakest.
 */
const MOST_SHOWN = 8;
/** Offered before anything is typed. */
const USUAL = ['fr', 'en'];

interface AudioLanguagePickerProps {
  readonly selected: string | undefined;
  readonly onChanged: (code: string | undefined) => void;
}

/** Any language that films are spoken in, or the viewer's own. */
export function AudioLanguagePicker({ selected, onChanged }: AudioLanguagePickerProps) {
  const { settings: words, localeName } = useTexts();
  const device = useProvider(platformLocaleProvider, ({ language }) => language);
  // Normalised so that it can be compared with localeName below and looked up by its code.
  const own = normalizeLanguageCode(useProvider(ownLanguageProvider))!;
  const [typed, setTyped] = useState('');
  // Spaces alone don't count as a search.
  const isSearching = typed.trim() !== '';
  // The set drops repeats and keeps the first place of each: device "de" with "ja" chosen gives
  // fr, en, de, ja. With nothing chosen the device stands in twice and counts once. Adding the
  // chosen one keeps its row visible without a search.
  const shown = isSearching
    ? findLanguages(typed, localeName).slice(0, MOST_SHOWN)
    : [...new Set([...USUAL, device, selected ?? device])].map((code) =>
        namedLanguage(code, localeName),
      );
  const options = shown.map(({ code, name, nativeName }: FoundLanguage) => ({
    value: code as string | undefined,
    label: name,
    description: nativeName,
  }));
  // When the viewer's language is that of the app, one label says so. Otherwise the description
  // names the language, as "Spanish" for a Spanish device with the app in English.
  const [label, description] =
    own === localeName
      ? [words.noAudioLanguage]
      : [words.deviceLanguage, namedLanguage(own, localeName).name];
  // Left out while searching, since it is no language that one could have typed.
  const unset = { value: undefined, label, description };
  return (
    <SectionCard title={words.audioLanguage}>
      <div className={styles.search}>
        <OrvyTextField
          fieldKey="language:search"
          hint={words.findLanguage}
          prefixIcon={search}
          value={typed}
          onChanged={setTyped}
        />
      </div>
      {isSearching && options.length === 0 ? (
        <LabelNote text={words.noLanguageFound(typed.trim())} inset="8px 16px 16px" />
      ) : (
        <ChoiceGroup
          options={isSearching ? options : [unset, ...options]}
          selected={selected}
          onChanged={onChanged}
        />
      )}
    </SectionCard>
  );
}
