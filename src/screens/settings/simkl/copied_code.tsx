/*
 * Shows a code as one focusable button that copies it when pressed. A successful press sets
 * isCopied, which swaps the copy icon for a check, and an effect takes it back after a while.
 * Failures of the clipboard end in the error snack bar.
 */
import check from '@material-symbols/svg-400/rounded/check.svg';
import copy from '@material-symbols/svg-400/rounded/content_copy.svg';
import { useEffect, useState } from 'react';
import { hostProvider } from '../../../core/environment/host_provider.ts';
import { appSurfaceProvider } from '../../../core/environment/surface_detection.ts';
import { timerProvider } from '../../../core/environment/timer.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { useAppSnackBar } from '../../../orvy_design/notices/use_app_snack_bar.ts';
import { useErrorSnackBar } from '../../../orvy_design/pages/use_error_snack_bar.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import { TvPageFocusable } from '../../../tv_focus/tv_page_focusable.tsx';
import styles from './simkl_pin_panel.module.css';

const SHOWN_AS_COPIED_MS = 2000;

/** A code that a press puts on the clipboard. */
export function CopiedCode({ code }: { code: string }) {
  const { simkl: texts } = useTexts();
  const providers = useProviders();
  const isTv = useIsTvLayout();
  const surface = useProvider(appSurfaceProvider);
  const showAppSnackBar = useAppSnackBar();
  const showErrorSnackBar = useErrorSnackBar();
  const [isCopied, setIsCopied] = useState(false);
  const copyCode = async () => {
    // Awaited first on purpose: if the write is refused, the lines below do not run, no check
    // appears, and the rejection reaches the catch in onSelect.
    await providers.read(hostProvider).device.writeClipboard(code);
    setIsCopied(true);
    // On a desktop the changed icon is the whole answer; other surfaces get a notice as well.
    if (surface !== 'desktop') showAppSnackBar(texts.codeCopied);
  };
  useEffect(() => {
    if (!isCopied) return undefined;
    // What the timer call returns becomes the cleanup of the effect, which React runs on unmount
    // or before the effect runs again. A second press while the check is shown leaves the state at
    // true and does not restart the time: after presses at 0 and 1500 ms the check still goes at
    // about 2000.
    return providers.read(timerProvider)(SHOWN_AS_COPIED_MS, () => setIsCopied(false));
  }, [providers, isCopied]);
  return (
    <TvPageFocusable
      label="simkl:code"
      autofocus={isTv}
      priority={1}
      borderRadius={10}
      onSelect={() => void copyCode().catch(showErrorSnackBar)}
    >
      <span className={styles.code} data-copied={isCopied}>
        {code}
        <Icon image={isCopied ? check : copy} size={18} />
      </span>
    </TvPageFocusable>
  );
}
