/*
 * Shows the terms and the privacy policy, one card each, with a heading and a text per section.
 * The sections come from the shared legal documents, and their texts are resolved for the reader
 * only when a paragraph renders. On a TV each paragraph is wrapped so that it can take the focus.
 */
import { useBilingual } from '../../../core/texts/use_bilingual.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import { legalDocuments, type LegalSection } from '../../account/legal_documents.ts';
import styles from './legal_settings_page.module.css';

/** What everybody accepted at the start, to be read again. */
export function LegalSettingsPage() {
  const { settings: words, onboarding } = useTexts();
  return (
    <SettingsSubpageScaffold title={words.legal} backLabel={words.about}>
      <Document title={onboarding.terms} sections={legalDocuments.terms} />
      <Document title={onboarding.privacyPolicy} sections={legalDocuments.privacy} />
    </SettingsSubpageScaffold>
  );
}

/**
 * The first entry of a section's title is its React key, so no two sections of one document may
 * share it. The key sits on the outermost element of either branch, since that is where React
 * looks for it.
 */
function Document(props: { title: string; sections: readonly LegalSection[] }) {
  const isTv = useIsTvLayout();
  return (
    <SectionCard title={props.title}>
      {props.sections.map((section) =>
        isTv ? (
          // A remote scrolls from one paragraph to the next.
          <TvFocusable key={section.title[0]} region="tv-page" borderRadius={12}>
            <Paragraph {...section} />
          </TvFocusable>
        ) : (
          <Paragraph key={section.title[0]} {...section} />
        ),
      )}
    </SectionCard>
  );
}

function Paragraph({ title, text }: LegalSection) {
  // Heading and text go through the same reader, so one cannot follow another language rule than
  // the other.
  const read = useBilingual();
  return (
    <section className={styles.paragraph}>
      <h3>{read(title)}</h3>
      <p>{read(text)}</p>
    </section>
  );
}
