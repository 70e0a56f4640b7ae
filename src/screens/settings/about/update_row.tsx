/*
 * One row serves both to check for a newer version and to offer the one that was found. The
 * controller's state and the progress of an update decide its texts, and the manifest of the last
 * check decides what a tap does. It is left out where the app does not hear of updates.
 */
import update from '@material-symbols/svg-400/rounded/system_update_alt-fill.svg';
import type { OrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { IconBadge } from '../../../orvy_design/rows/icon_badge.tsx';
import { SettingsRow } from '../../../orvy_design/rows/settings_row.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import {
  appUpdateControllerProvider,
  type AppUpdateState,
  NOTHING_KNOWN,
} from '../../../updates/app_update_controller.ts';
import { hearsOfUpdatesProvider } from '../../../updates/app_update_providers.ts';
import { askToUpdate } from '../../../updates/ask_to_update.tsx';
import { useUpdateProgress } from '../../../updates/use_update_progress.ts';

/** Looks for a newer version, and offers the one that was put off. */
export function UpdateRow() {
  const { updates } = useTexts();
  const router = useRouter();
  const providers = useProviders();
  const progress = useUpdateProgress();
  const state = useProvider(appUpdateControllerProvider).value ?? NOTHING_KNOWN;
  // Also hides the row while the answer is still undefined. No hook may follow this return.
  if (!useProvider(hearsOfUpdatesProvider).value) return null;
  const manifest = state.checkResult?.manifest;
  // While an update is in progress a tap does nothing, so it cannot start a second one. Otherwise
  // a known manifest leads to the question whether to update, and without one a new check begins.
  const press = () => {
    if (progress) return;
    if (manifest) void askToUpdate(providers, router, manifest, { isWanted: true });
    else void providers.read(appUpdateControllerProvider.notifier).checkNow();
  };
  return (
    <SettingsRow
      label="about:update"
      leading={<IconBadge icon={update} size={36} />}
      title={manifest ? updates.available(manifest.version) : updates.check}
      subtitle={progress?.label ?? subtitleOf(state, updates)}
      hasChevron={manifest !== undefined}
      onTap={press}
    />
  );
}

/**
 * The first match wins, so the order counts. A failed installation usually still has its manifest:
 * tested later, it would read as an ordinary offer. With phase "failed" and a manifest, the title
 * names the version while the subtitle tells of the failure.
 */
function subtitleOf(
  { isBusy, hasCheckFailed, checkResult, installation }: AppUpdateState,
  words: OrvyL10n['updates'],
): string | undefined {
  if (installation.phase === 'failed') return words.failedMessage;
  if (installation.phase === 'waitingUserAction') return words.goOnOutside;
  if (isBusy) return words.checking;
  if (hasCheckFailed) return words.checkFailed;
  if (checkResult?.manifest) return words.update;
  // Before the first check there is no result, so undefined comes back and the row has no
  // subtitle. A result without a manifest means that nothing newer was found.
  return checkResult && words.upToDate;
}
