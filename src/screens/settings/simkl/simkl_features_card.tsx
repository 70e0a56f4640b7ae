/*
 * Lists the switches for what the Simkl link may do. A press goes through attempt to setFeature on
 * the notifier, and the shown value is read from the connection prop, so the card needs no copy of
 * the features.
 */
import type { SimklConnection, SimklFeature } from '../../../account/simkl/simkl_connection.ts';
import { simklConnectionProvider } from '../../../account/simkl/simkl_connection_notifier.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { ToggleRow } from '../../../orvy_design/rows/toggle_row.tsx';
import { useProviders } from '../../../platform/providers/react.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import type { Attempt } from './use_attempt.ts';

/**
 * Sets which features are offered and in what order. Each name is used as the key for its title,
 * for its text ending in Detail and for its value, so an entry needs all three.
 */
const SHOWN: readonly SimklFeature[] = [
  'scrobbling',
  'historyImport',
  'playbackImport',
  'historyExport',
  'watchlist',
];

interface SimklFeaturesCardProps {
  readonly connection: SimklConnection;
  readonly attempt: Attempt;
}

/** What the link does. A switch moves once the backend has agreed. */
export function SimklFeaturesCard({ connection, attempt }: SimklFeaturesCardProps) {
  const { features, needsReauth } = connection;
  const { simkl: texts } = useTexts();
  const isTv = useIsTvLayout();
  const providers = useProviders();
  // The wanted value is not kept here: if the attempt fails, the connection is unchanged and the
  // switch still shows the old position.
  const change = (feature: SimklFeature, wanted: boolean) =>
    attempt(() => providers.read(simklConnectionProvider.notifier).setFeature(feature, wanted));
  return (
    <SectionCard title={texts.settings}>
      {SHOWN.map((feature, index) => (
        <ToggleRow
          key={feature}
          label={`simkl:${feature}`}
          autofocus={isTv && index === 0 && !needsReauth}
          title={texts[feature]}
          subtitle={texts[`${feature}Detail`]}
          value={features[feature]}
          hasDivider={index < SHOWN.length - 1}
          onChanged={(wanted) => void change(feature, wanted)}
        />
      ))}
    </SectionCard>
  );
}
