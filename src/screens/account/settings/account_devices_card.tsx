/*
 * Lists the devices of the account, tells when this one last synced, and offers the limit to one
 * device. AccountDevicesCard reads its data from providers and has useNews mark two of them as
 * outdated when it appears. The toggle in OneDeviceRow works apart from that: it writes to the
 * account API, then reloads the account.
 */
import { useEffect } from 'react';
import { accountApiProvider, isLimitedToOneDevice } from '../../../account/auth/account_api.ts';
import { accountBootstrapProvider } from '../../../account/auth/account_bootstrap.ts';
import { reloadAccount } from '../../../account/profiles/delete_profile.ts';
import { accountDevicesProvider } from '../../../account/sync/account_devices.ts';
import { lastSyncTimeProvider } from '../../../account/sync/last_sync_time.ts';
import { clockProvider } from '../../../core/environment/clock.ts';
import { timeAgo } from '../../../core/texts/time_ago.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useErrorSnackBar } from '../../../orvy_design/pages/use_error_snack_bar.ts';
import { LabelNote } from '../../../orvy_design/rows/label_note.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { ToggleRow } from '../../../orvy_design/rows/toggle_row.tsx';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import styles from './account_devices_card.module.css';

/** Where the account is open, and when this device was last in step with the others. */
export function AccountDevicesCard() {
  useNews();
  const texts = useTexts();
  const { account } = texts;
  // The provider holds a function, called once per render, so the ages of all devices and of the
  // last sync count from the same moment.
  const now = useProvider(clockProvider)();
  // Without a value the list is empty, so the map below has something to run on. A device without
  // a label gets the unnamed text, and the time it was last seen matters only while it isn't
  // online.
  const devices = useProvider(accountDevicesProvider, ({ value = [] }) => value);
  const lastSync = useProvider(lastSyncTimeProvider, ({ value }) => value);
  return (
    <SectionCard title={account.devices}>
      <OneDeviceRow />
      <ul className={styles.devices}>
        {devices.map(({ deviceId, label, online, lastSeenAt }) => (
          <li key={deviceId} className={styles.device}>
            <span>{label ?? account.unnamedDevice}</span>
            <span className={styles.state} data-online={online}>
              {online ? account.onlineNow : account.lastSeen(timeAgo(lastSeenAt, now, texts))}
            </span>
          </li>
        ))}
      </ul>
      <LabelNote
        inset="8px 16px 14px"
        text={lastSync ? account.lastSync(timeAgo(lastSync, now, texts)) : account.neverSynced}
      />
    </SectionCard>
  );
}

/** What was read before may be hours old: only changes of the account bring it up to date. */
function useNews(): void {
  const providers = useProviders();
  // Runs after the card is mounted, and again only if the providers object changes. Invalidating
  // during render instead would repeat on each render and could keep the card reloading.
  useEffect(() => {
    providers.invalidate(accountDevicesProvider);
    providers.invalidate(lastSyncTimeProvider);
  }, [providers]);
}

function OneDeviceRow() {
  const { account: texts } = useTexts();
  const providers = useProviders();
  const showErrorSnackBar = useErrorSnackBar();
  // An account that hasn't been loaded counts as not limited, since isLimitedToOneDevice needs a
  // value to look at.
  const isLimited = useProvider(
    accountBootstrapProvider,
    ({ value }) => value !== undefined && isLimitedToOneDevice(value),
  );
  // The switch keeps no state of its own: it shows what the account bootstrap says. The reload
  // therefore has to follow the write, or it could fetch the old setting.
  const change = async (wanted: boolean) => {
    await providers.read(accountApiProvider).limitToOneDevice(wanted);
    await reloadAccount(providers);
  };
  // A failure in either step of the change ends up in the error snack bar, so no rejected promise
  // is left unhandled.
  return (
    <ToggleRow
      label="account:one-device"
      title={texts.oneDevice}
      subtitle={texts.oneDeviceDetail}
      value={isLimited}
      onChanged={(wanted) => void change(wanted).catch(showErrorSnackBar)}
      hasDivider
    />
  );
}
