/*
 * Shows one legal document as a full page, with its sections in the order of legalDocuments. The
 * page keeps no state: the back key and the button at the end both call onClose, and the caller
 * takes the page away.
 */
import { useEffect } from 'react';
import { useBilingual } from '../../core/texts/use_bilingual.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { PillButton } from '../../orvy_design/pages/pill_button.tsx';
import { remoteKeyOf } from '../../tv_focus/keys/remote_key.ts';
import styles from './legal_document_view.module.css';
import { type LegalDocument, legalDocuments } from './legal_documents.ts';

interface LegalDocumentViewProps {
  readonly document: LegalDocument;
  readonly onClose: () => void;
}

export function LegalDocumentView({ document, onClose }: LegalDocumentViewProps) {
  const { onboarding, common } = useTexts();
  const read = useBilingual();
  // The effect follows onClose, so a new callback swaps the listener instead of leaving the old
  // one to close with a stale function.
  useEffect(() => {
    const closeOnBack = (event: KeyboardEvent) => {
      if (remoteKeyOf(event) !== 'back') return;
      event.preventDefault();
      onClose();
    };
    // On the window: after a click nothing here has the focus.
    window.addEventListener('keydown', closeOnBack);
    // Removal needs the very same function object that was added, or the listener would outlive
    // the page.
    return () => window.removeEventListener('keydown', closeOnBack);
  }, [onClose]);
  // Whatever isn't the terms gets the name of the privacy policy, so a further kind of document
  // needs its own case here.
  const name = document === 'terms' ? onboarding.terms : onboarding.privacyPolicy;
  return (
    <main className={styles.page} aria-label={name}>
      <h1>{name}</h1>
      <div className={styles.sections}>
        {legalDocuments[document].map(({ title, text }) => (
          <section key={title[0]}>
            <h2>{read(title)}</h2>
            <p>{read(text)}</p>
          </section>
        ))}
      </div>
      <PillButton isMain focusId="legal:back" text={common.back} onSelect={onClose} />
    </main>
  );
}
