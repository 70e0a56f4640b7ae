/*
 * Introduces the app and asks a newcomer to accept its terms, with the two documents a press away.
 * LegalAcceptanceStep swaps between the question and a document by its own state, without the
 * router. What was read last flows down to Question, so that the focus can return to the button
 * that opened it. Accepting goes through useSavingAction, and the step doesn't move on by itself:
 * whoever renders it has to replace it once onAccept has resolved.
 */
import insights from '@material-symbols/svg-400/rounded/monitoring.svg';
import playlist from '@material-symbols/svg-400/rounded/playlist_play.svg';
import shield from '@material-symbols/svg-400/rounded/shield.svg';
import { useState } from 'react';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { AnimatedPageBackdrop } from '../../orvy_design/backdrop/animated_page_backdrop.tsx';
import { BrandTitle } from '../../orvy_design/brand/brand_title.tsx';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import { PillButton } from '../../orvy_design/pages/pill_button.tsx';
import { LegalDocumentView } from '../account/legal_document_view.tsx';
import type { LegalDocument } from '../account/legal_documents.ts';
import styles from './legal_acceptance_step.module.css';
import { useSavingAction } from './use_saving_action.ts';

/**
 * Intensity of the backdrop on a TV; other surfaces get 1.
 */
const TV_LIGHT = 0.7;

interface LegalAcceptanceStepProps {
  readonly surface: AppSurface;
  readonly onAccept: () => Promise<void>;
}

/** Tells a newcomer what Orvy is and asks to accept its terms. */
export function LegalAcceptanceStep({ surface, onAccept }: LegalAcceptanceStepProps) {
  // Stays undefined until a document is opened, and is kept when one is closed, because Question
  // places the focus by it.
  const [lastRead, setLastRead] = useState<LegalDocument>();
  // Kept apart from lastRead, so that closing a document doesn't forget which one it was.
  const [isReading, setIsReading] = useState(false);
  const read = (document: LegalDocument) => {
    setLastRead(document);
    setIsReading(true);
  };
  return (
    <AnimatedPageBackdrop intensity={surface === 'tv' ? TV_LIGHT : 1}>
      {lastRead && isReading ? (
        <LegalDocumentView document={lastRead} onClose={() => setIsReading(false)} />
      ) : (
        <Question lastRead={lastRead} onAccept={onAccept} onRead={read} />
      )}
    </AnimatedPageBackdrop>
  );
}

interface QuestionProps {
  /** The remote control goes on where it left. */
  readonly lastRead: LegalDocument | undefined;
  /**
   * A rejection leaves the question standing and brings up the notSaved text.
   */
  readonly onAccept: () => Promise<void>;
  readonly onRead: (document: LegalDocument) => void;
}

/**
 * Mounts anew whenever a document is closed, so an earlier failure message is gone by then. One
 * pill is first at any time: accept while lastRead is undefined, otherwise the one for that
 * document. After 'privacy' was read, accept and terms get false and privacy gets true.
 */
function Question({ lastRead, onAccept, onRead }: QuestionProps) {
  const { onboarding: texts } = useTexts();
  // A second press while the first is still being saved is ignored, so onAccept isn't called twice
  // at once. Each new attempt hides the failure of the one before.
  const acceptance = useSavingAction(onAccept);
  return (
    <main className={styles.page} aria-label={texts.legalTitle}>
      <header className={styles.introduction}>
        <BrandTitle height={48} tone="color" />
        <h1>{texts.legalTitle}</h1>
        <p>{texts.legalIntroduction}</p>
      </header>
      <section className={styles.card}>
        <ul>
          <Point icon={playlist} title={texts.yourSources} detail={texts.yourSourcesDetail} />
          <Point icon={shield} title={texts.yourData} detail={texts.yourDataDetail} />
          <Point icon={insights} title={texts.yourHelp} detail={texts.yourHelpDetail} />
        </ul>
        <div className={styles.actions}>
          <PillButton
            isMain
            isFirst={!lastRead}
            focusId="legal:accept"
            text={texts.accept}
            onSelect={acceptance.run}
          />
          <div className={styles.documents}>
            <PillButton
              isFirst={lastRead === 'terms'}
              focusId="legal:terms"
              text={texts.termsLink}
              onSelect={() => onRead('terms')}
            />
            <PillButton
              isFirst={lastRead === 'privacy'}
              focusId="legal:privacy"
              text={texts.privacyLink}
              onSelect={() => onRead('privacy')}
            />
          </div>
          {acceptance.hasFailed && (
            <p role="alert" className={styles.failure}>
              {texts.notSaved}
            </p>
          )}
        </div>
      </section>
    </main>
  );
}

function Point({ icon, title, detail }: { icon: string; title: string; detail: string }) {
  return (
    <li className={styles.point}>
      <Icon image={icon} size={22} className={styles.icon} />
      <div>
        <strong>{title}</strong>
        <p>{detail}</p>
      </div>
    </li>
  );
}
