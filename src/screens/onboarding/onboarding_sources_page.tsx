/*
 * Shows the sources a newcomer has so far and the ways on: mend a broken one, add one, or continue
 * with or without any. The health of the sources decides the texts, the icons and which card is
 * the main one. Adding takes over the whole page in place, while mending pushes a settings route.
 * Going on and starting over both save through useSavingAction and share one error line. With a
 * backend, a link at the end logs out or, for whoever isn't signed in, resets the onboarding
 * progress.
 */
import add from '@material-symbols/svg-400/rounded/add_circle-fill.svg';
import arrow from '@material-symbols/svg-400/rounded/arrow_circle_right-fill.svg';
import error from '@material-symbols/svg-400/rounded/error-fill.svg';
import schedule from '@material-symbols/svg-400/rounded/schedule-fill.svg';
import { useState } from 'react';
import { NO_ONBOARDING_PROGRESS } from '../../account/onboarding/onboarding_progress.ts';
import { onboardingProgressProvider } from '../../account/onboarding/onboarding_progress_notifier.ts';
import { continueOnboardingAfterSources } from '../../account/onboarding/onboarding_steps.ts';
import { useHasBackend } from '../../core/backend/use_has_backend.ts';
import { sourceErrorMessageOrDefault } from '../../core/errors/source_error_message.ts';
import { isSignedInProvider } from '../../core/session/is_signed_in.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { FormError, FormLinks } from '../../orvy_design/pages/form_parts.tsx';
import { PillButton } from '../../orvy_design/pages/pill_button.tsx';
import { StepScaffold } from '../../orvy_design/pages/step_scaffold.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { useLogOut } from '../account/use_log_out.ts';
import { AddSourceStep } from './add_source_step.tsx';
import { ChoiceButton } from './choice_button.tsx';
import styles from './onboarding_sources_page.module.css';
import { useSavingAction } from './use_saving_action.ts';

/** Invites a newcomer to add sources, now or later. */
export function OnboardingSourcesPage() {
  const allTexts = useTexts();
  const { onboarding: texts, account } = allTexts;
  const router = useRouter();
  const providers = useProviders();
  // While there is no value yet, the page looks as it does for someone without sources.
  const sources = useProvider(sourcesNotifierProvider, ({ value = [] }) => value);
  const hasBackend = useHasBackend();
  const isSignedIn = useProvider(isSignedInProvider);
  const logOut = useLogOut();
  // Serves the card for later too: with or without sources the same step is taken, only under
  // another text.
  const goOn = useSavingAction(() => continueOnboardingAfterSources(providers));
  // Saves the blank progress and navigates nowhere itself.
  const startOver = useSavingAction(() =>
    providers.read(onboardingProgressProvider.notifier).save(NO_ONBOARDING_PROGRESS),
  );
  const [isAdding, setIsAdding] = useState(false);
  // Finishing and backing out end alike. Nothing has to be handed over, because a new source
  // arrives through the provider read above.
  const endAdding = () => setIsAdding(false);
  // Has to stay below the hooks, as React needs the same ones in the same order on each render.
  // This component stays mounted meanwhile and keeps its state.
  if (isAdding) return <AddSourceStep onDone={endAdding} onBack={endAdding} />;
  // Any health other than 'unhealthy' counts as usable.
  const unusable = sources.filter(({ health }) => health === 'unhealthy');
  // Compares by identity, which works because both lists are filtered from the same array.
  const usable = sources.filter((source) => !unusable.includes(source));
  // Decides which card is main, and exactly one is. Without sources it is the one for adding; with
  // a usable source it is the one for going on, whatever else is broken; with only unhealthy ones
  // it is the first of those. Take one healthy and two unhealthy sources: hasSources is true, so
  // no card for mending is main, and a length of 3 rules out adding.
  const hasSources = usable.length > 0;
  return (
    <StepScaffold title={texts.sourcesTitle} message={texts.sourcesMessage}>
      {hasSources && (
        <div>
          <h2 className={styles.title}>{texts.sourcesSoFar}</h2>
          <ul className={styles.sources}>
            {usable.map(({ id, name }) => (
              <li key={id}>{name}</li>
            ))}
          </ul>
        </div>
      )}
      <div className={styles.ways}>
        {unusable.map(({ id, name, lastErrorCode }, index) => (
          <ChoiceButton
            key={id}
            isMain={!hasSources && index === 0}
            icon={error}
            title={name}
            detail={sourceErrorMessageOrDefault(allTexts, lastErrorCode)}
            focusId={`sources:mend:${id}`}
            onSelect={() => void router.push(`/settings/sources/${encodeURIComponent(id)}/edit`)}
          />
        ))}
        <ChoiceButton
          isMain={sources.length === 0}
          icon={add}
          title={hasSources ? texts.addAnotherSource : texts.addSource}
          detail={texts.addSourceDetail}
          focusId="sources:add"
          onSelect={() => setIsAdding(true)}
        />
        <ChoiceButton
          isMain={hasSources}
          icon={hasSources ? arrow : schedule}
          title={hasSources ? texts.goOn : texts.later}
          detail={hasSources ? texts.goOnDetail : texts.laterDetail}
          focusId="sources:later"
          onSelect={goOn.run}
        />
      </div>
      {(goOn.hasFailed || startOver.hasFailed) && <FormError text={texts.notSaved} />}
      {hasBackend && (
        <FormLinks>
          <PillButton
            focusId="sources:account"
            text={isSignedIn ? account.logOut : texts.useAccount}
            onSelect={isSignedIn ? logOut : startOver.run}
          />
        </FormLinks>
      )}
    </StepScaffold>
  );
}
