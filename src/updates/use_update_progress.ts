import { useTexts } from '../core/texts/use_texts.ts';
import { useProvider } from '../platform/providers/react.tsx';
import { appUpdateControllerProvider, NOTHING_KNOWN } from './app_update_controller.ts';
import { isUnderWay } from './app_update_installer.ts';

/** How far an update has come, in words and from 0 to 1; nothing while none is under way. */
export function useUpdateProgress(): { label: string; fraction: number | undefined } | undefined {
  const { updates } = useTexts();
  const { installation } = useProvider(appUpdateControllerProvider).value ?? NOTHING_KNOWN;
  const { phase, fraction } = installation;
  if (!isUnderWay(installation)) return undefined;
  if (fraction !== undefined)
    return { label: updates.downloaded(Math.round(fraction * 100)), fraction };
  return { label: phase === 'preparing' ? updates.preparing : updates.opening, fraction };
}
