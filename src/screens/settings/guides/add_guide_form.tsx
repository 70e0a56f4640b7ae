/*
 * Takes an address and a name and hands a new custom guide to the caller; it stores nothing
 * itself. The address is checked only when people add the guide. If it is refused, both fields
 * keep their text and an error shows under the address; if it is accepted, both are emptied for
 * the next guide.
 */
import { useState } from 'react';
import { clockProvider } from '../../../core/environment/clock.ts';
import { EpgGuide } from '../../../core/settings/epg_guide.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { OutlinedButton } from '../../../orvy_design/controls/button.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { OrvyTextField } from '../../../orvy_design/text_field/orvy_text_field.tsx';
import { enteredAddress } from '../../../platform/address/entered_address.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { ElementFocusNode } from '../../../tv_focus/elements/element_focus_node.ts';
import styles from '../card_form.module.css';

/** For guides that no source brings along. */
export function AddGuideForm({ onAdded }: { onAdded: (guide: EpgGuide) => void }) {
  const { guides: words, sourcePages, common } = useTexts();
  const providers = useProviders();
  const [url, setUrl] = useState('');
  const [label, setLabel] = useState('');
  // Made once by the initialiser, so it is the same node in every render. Submitting the address
  // moves the focus to the name through it.
  const [nameField] = useState(() => new ElementFocusNode('guides:name'));
  // Changes only when people try to add, so the error stays while they correct the address and
  // goes with the next accepted one.
  const [isRefused, setIsRefused] = useState(false);
  const add = () => {
    // The guide gets the address returned here and not the raw text. Undefined means that the text
    // cannot be used as an address.
    const address = enteredAddress(url, 'http');
    // Set before the return, so that a good address also clears an earlier refusal.
    setIsRefused(address === undefined);
    if (address === undefined) return;
    // The clock's milliseconds times 1000: a time of 1700000000000 gives "usr_1700000000000000".
    // Such numbers are still below 2^53, so they are exact and are written out in full.
    const id = `usr_${providers.read(clockProvider)().getTime() * 1000}`;
    onAdded(EpgGuide.custom({ id, url: address, label }));
    setUrl('');
    setLabel('');
  };
  // The button is off while the address is blank. Submitting the name field calls add regardless,
  // and the check there covers that case.
  return (
    <SectionCard title={words.addGuide}>
      <div className={styles.form}>
        <OrvyTextField
          fieldKey="guides:url"
          label={words.guideUrl}
          hint="https://…/guide.xml"
          inputMode="url"
          autoCapitalize="none"
          enterKeyHint="next"
          value={url}
          onChanged={setUrl}
          errorText={isRefused ? sourcePages.invalidUrl : undefined}
          onSubmitted={() => nameField.focus()}
        />
        <OrvyTextField
          fieldKey="guides:name"
          label={sourcePages.name}
          enterKeyHint="done"
          value={label}
          focusNode={nameField}
          onChanged={setLabel}
          onSubmitted={add}
        />
        <OutlinedButton onPressed={url.trim() === '' ? undefined : add}>
          {common.add}
        </OutlinedButton>
      </div>
    </SectionCard>
  );
}
