/*
 * Opens a bottom sheet in which people search the guides and tie a live channel to one of the
 * results, or return to automatic matching. Typed text passes through a pause before it selects
 * the provider that lists guide channels. Picking a row and pressing the button both go through
 * useBindingChange, which saves, refreshes the guide and closes, in that order.
 */
import automatic from '@material-symbols/svg-400/rounded/autorenew.svg';
import searchIcon from '@material-symbols/svg-400/rounded/search.svg';
import noGuide from '@material-symbols/svg-400/rounded/search_off.svg';
import { useState } from 'react';
import { useSettledText } from '../../core/environment/use_settled_text.ts';
import { describeErrorMessage } from '../../core/errors/describe_error.ts';
import { AppErrorReporter } from '../../core/reporting/report_handled_error.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { TextButton } from '../../orvy_design/controls/button.tsx';
import { useAppSnackBar } from '../../orvy_design/notices/use_app_snack_bar.ts';
import { showBottomSheet } from '../../orvy_design/panels/bottom_sheet.tsx';
import { BrandLoader } from '../../orvy_design/progress/brand_loader.tsx';
import { SettingsRow } from '../../orvy_design/rows/settings_row.tsx';
import { OrvyStatePanel } from '../../orvy_design/state_panel/orvy_state_panel.tsx';
import { OrvyTextField } from '../../orvy_design/text_field/orvy_text_field.tsx';
import type { Router } from '../../platform/navigator/router.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { useLatestValue } from '../../platform/providers/use_latest_value.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { invalidateGuideProviders } from '../epg/epg_now_next_provider.ts';
import { guideChannelsForTextProvider } from '../epg/guide_channels_for_text.ts';
import { bindGuideChannel, unbindGuideChannel } from '../epg/matching/bind_guide_channel.ts';
import styles from './guide_binding_sheet.module.css';

/**
 * Handed to useSettledText along with the typed text, so that the search follows the settled text
 * and not each keystroke.
 */
const TYPING_PAUSE_MS = 250;

/** Lets people choose by hand which guide channel a live channel is. */
export function showGuideBindingSheet(router: Router, channel: LiveChannel): Promise<void> {
  return showBottomSheet(router, (close) => (
    <GuideBindingSheet channel={channel} onClose={close} />
  ));
}

interface GuideBindingSheetProps {
  readonly channel: LiveChannel;
  readonly onClose: () => void;
}

function GuideBindingSheet({ channel, onClose }: GuideBindingSheetProps) {
  const texts = useTexts();
  // The search starts with the channel's own name, so likely matches can appear before anybody
  // types.
  const [text, setText] = useState(channel.name);
  const settledText = useSettledText(text, TYPING_PAUSE_MS);
  // Undefined means that no result is there yet and shows the loader; an empty list is an answer
  // and shows the panel saying so. The two must stay apart, or a running search would look like a
  // fruitless one.
  const options = useLatestValue(guideChannelsForTextProvider(settledText));
  const change = useBindingChange(onClose);
  return (
    <div className={styles.sheet}>
      <h2 className={styles.title}>{texts.channels.guideFor(channel.name)}</h2>
      <OrvyTextField
        label={texts.channels.searchGuideChannel}
        prefixIcon={searchIcon}
        value={text}
        onChanged={setText}
        enterKeyHint="search"
      />
      <div className={styles.options}>
        {!options && (
          <div className={styles.loading}>
            <BrandLoader size="lg" />
          </div>
        )}
        {options?.length === 0 && (
          <OrvyStatePanel
            tone="neutral"
            density="section"
            icon={noGuide}
            title={texts.channels.noGuideChannel}
          />
        )}
        {options?.map((option) => (
          <SettingsRow
            key={`${option.guideId} ${option.channelKey}`}
            title={option.displayName}
            subtitle={option.channelKey}
            onTap={() => change((providers) => bindGuideChannel(providers, channel, option))}
          />
        ))}
      </div>
      <TextButton
        icon={automatic}
        onPressed={() => change((providers) => unbindGuideChannel(providers, channel))}
      >
        {texts.channels.matchAutomatically}
      </TextButton>
    </div>
  );
}

/** Changes the binding, has the programmes read anew, and closes the sheet. A failure leaves it open. */
function useBindingChange(onClose: () => void) {
  const texts = useTexts();
  const providers = useProviders();
  const showAppSnackBar = useAppSnackBar();
  // The steps depend on their order. The guide is invalidated only after the change has finished,
  // since an earlier refresh could read the old binding again. Closing comes last, so a change
  // that throws skips both steps, is reported and shown in a snack bar, and leaves the typed text
  // and the options in place for another try.
  const run = async (change: (providers: Reader) => Promise<void>): Promise<void> => {
    try {
      await change(providers);
      invalidateGuideProviders(providers);
      onClose();
    } catch (error) {
      AppErrorReporter.report(error, 'epg_binding');
      showAppSnackBar(describeErrorMessage(texts, error));
    }
  };
  // Press handlers expect no promise, so it is dropped here; run catches what the change throws,
  // which keeps a failed save from becoming an unhandled rejection.
  return (change: (providers: Reader) => Promise<void>): void => void run(change);
}
