/*
 * Builds one sentence out of translated pieces with a link to the terms and a link to the privacy
 * policy inside it. Each link opens its document as a whole page over the current one, and the
 * close function of that page becomes the onClose of the document.
 */
import { useTexts } from '../../core/texts/use_texts.ts';
import { AnimatedPageBackdrop } from '../../orvy_design/backdrop/animated_page_backdrop.tsx';
import { useButtonFocus } from '../../orvy_design/controls/use_button_focus.ts';
import { showWholePage } from '../../orvy_design/pages/whole_page.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { LegalDocumentView } from './legal_document_view.tsx';
import type { LegalDocument } from './legal_documents.ts';
import styles from './legal_sentence.module.css';

/** What a new account means, with both documents to read. */
export function LegalSentence() {
  const { account: texts } = useTexts();
  return (
    <p className={styles.sentence}>
      {texts.acceptBeforeTerms}
      <DocumentLink document="terms" text={texts.termsLink} />
      {texts.acceptBetween}
      <DocumentLink document="privacy" text={texts.privacyLink} />.
    </p>
  );
}

/**
 * The key picks the document, while the text is just the label, worded to fit the sentence around
 * it.
 */
function DocumentLink({ document, text }: { document: LegalDocument; text: string }) {
  const router = useRouter();
  const open = () =>
    showWholePage(router, (close) => (
      <AnimatedPageBackdrop>
        <LegalDocumentView document={document} onClose={close} />
      </AnimatedPageBackdrop>
    ));
  // A button in a form submits it unless its type says otherwise. The class and the click handler
  // come after the spread, so they win over props of the same name from useButtonFocus.
  return (
    <button type="button" {...useButtonFocus()} className={styles.link} onClick={() => void open()}>
      {text}
    </button>
  );
}
