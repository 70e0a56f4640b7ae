/*
 * Greets a newcomer and offers to register, to log in or to go on as a guest. The first two push a
 * route, while the guest entry calls enterOnboarding through useSavingAction and shows an error
 * line if that fails. An expired session adds a banner and makes logging in the main card instead
 * of registering.
 */
import explore from '@material-symbols/svg-400/rounded/explore-fill.svg';
import lockClock from '@material-symbols/svg-400/rounded/lock_clock-fill.svg';
import person from '@material-symbols/svg-400/rounded/person-fill.svg';
import personAdd from '@material-symbols/svg-400/rounded/person_add-fill.svg';
import { sessionExpiredProvider } from '../../account/auth/session_expired.ts';
import { enterOnboarding } from '../../account/onboarding/onboarding_steps.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { AnimatedPageBackdrop } from '../../orvy_design/backdrop/animated_page_backdrop.tsx';
import { BrandTitle } from '../../orvy_design/brand/brand_title.tsx';
import { OrvyStatePanel } from '../../orvy_design/state_panel/orvy_state_panel.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { ChoiceButton } from './choice_button.tsx';
import { useSavingAction } from './use_saving_action.ts';
import styles from './welcome_page.module.css';

/** Greets a newcomer, and leads on in three ways. */
export function WelcomePage() {
  const { onboarding: texts } = useTexts();
  const router = useRouter();
  // Sets the height of the title and, for logging in, both the detail and the route: '/qr' on a
  // TV, '/login' elsewhere. The two must change together, as the detail describes the way the
  // route takes.
  const isTv = useIsTvLayout();
  const providers = useProviders();
  // The cards for registering and logging in use this flag in opposite ways, so exactly one of
  // them is main: registering when it is false, logging in when it is true. The guest card is
  // never main.
  const hasExpired = useProvider(sessionExpiredProvider);
  // Presses are dropped while an entry is still under way, so an impatient double press doesn't
  // start two. After a failure the card stays usable, and the next press hides the message and
  // tries again.
  const guestEntry = useSavingAction(() => enterOnboarding(providers, 'guest'));
  return (
    <AnimatedPageBackdrop>
      <main className={styles.page} aria-label={texts.welcomeTitle}>
        <header className={styles.greeting}>
          <BrandTitle height={isTv ? 72 : 64} tone="color" />
          <h1>{texts.welcomeTitle}</h1>
          <p>{texts.welcomeMessage}</p>
        </header>
        <div className={styles.choices}>
          {hasExpired && (
            <OrvyStatePanel
              density="banner"
              tone="warning"
              icon={lockClock}
              message={texts.sessionEnded}
            />
          )}
          <ChoiceButton
            isMain={!hasExpired}
            icon={personAdd}
            title={texts.createAccount}
            detail={texts.createAccountDetail}
            focusId="welcome:register"
            onSelect={() => void router.push('/register')}
          />
          <ChoiceButton
            isMain={hasExpired}
            icon={person}
            title={texts.logIn}
            detail={isTv ? texts.logInByPhoneDetail : texts.logInDetail}
            focusId="welcome:login"
            onSelect={() => void router.push(isTv ? '/qr' : '/login')}
          />
          <ChoiceButton
            icon={explore}
            title={texts.continueAsGuest}
            detail={texts.continueAsGuestDetail}
            focusId="welcome:guest"
            onSelect={guestEntry.run}
          />
          {guestEntry.hasFailed && (
            <p role="alert" className={styles.failure}>
              {texts.notSaved}
            </p>
          )}
        </div>
      </main>
    </AnimatedPageBackdrop>
  );
}
