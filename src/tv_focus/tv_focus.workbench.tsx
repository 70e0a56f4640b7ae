import tune from '@material-symbols/svg-400/rounded/tune-fill.svg';
import type { CSSProperties } from 'react';
import { Icon } from '../orvy_design/icons/icon.tsx';
import type { WorkbenchItem } from '../workbench/workbench_item.ts';
import { CastMemberCard } from '../orvy_design/cards/cast_member_card.tsx';
import { DetailsScrollView } from '../orvy_design/layout/details_scroll_view.tsx';
import { SearchResultCard } from '../orvy_design/cards/search_result_card.tsx';
import { SettingsRow } from '../orvy_design/rows/settings_row.tsx';
import { TabletMaxWidthBox } from '../orvy_design/layout/tablet_max_width_box.tsx';
import { TitledCardRail } from '../orvy_design/cards/titled_card_rail.tsx';
import { TvFocusable } from './tv_focusable.tsx';
import { TvTappable } from './tv_tappable.tsx';

const doNothing = () => {};

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Focusable elements',
    render: () => (
      <div style={{ display: 'flex', gap: 24, padding: 24, alignItems: 'flex-start' }}>
        <TvFocusable region="tv-page" borderRadius={14} focusScale={1.08} autofocus>
          <Picture width={160} height={90} />
        </TvFocusable>
        <TvFocusable region="tv-page" borderRadius={14} tint={false}>
          <Picture width={160} height={90} />
        </TvFocusable>
        <TvFocusable region="tv-page" borderRadius={999}>
          <div style={{ padding: '12px 24px', background: 'var(--brand-red)' }}>Pill</div>
        </TvFocusable>
        <div>
          <TvTappable borderRadius={10} outerInset={4} onTap={doNothing}>
            <div style={{ padding: '6px 8px' }}>To press anywhere</div>
          </TvTappable>
        </div>
      </div>
    ),
  },
  {
    name: 'Details with rows of cards',
    surfaces: ['tv'],
    render: () => (
      <DetailsScrollView
        header={(height) => (
          <div style={{ height, padding: 30, width: 'fit-content' }}>
            <TvFocusable region="tv-page" borderRadius={18} isEntryPoint autofocus>
              <div style={{ padding: 16 }}>Play</div>
            </TvFocusable>
          </div>
        )}
        sections={[
          <TitledCardRail key="similar" title="More like this" rowHeight={330} cards={posters} />,
          <TitledCardRail key="cast" title="Cast" rowHeight={210} cards={actors} />,
        ]}
      />
    ),
  },
  {
    name: 'Settings rows',
    render: () => (
      <div style={{ padding: 16 }}>
        <TabletMaxWidthBox>
          <SettingsRow title="Playback" leading={icon} onTap={doNothing} hasChevron hasDivider />
          <SettingsRow
            title="Language"
            subtitle="What the app speaks, and what is played when a film has several languages"
            leading={icon}
            trailing="English"
            onTap={doNothing}
            hasDivider
          />
          <SettingsRow title="Version" trailing="1.0.0" />
        </TabletMaxWidthBox>
      </div>
    ),
  },
];

const icon = <Icon image={tune} size={20} />;

const posters = Array.from({ length: 40 }, (_, index) => (
  <div key={index} style={{ width: 170 }}>
    <SearchResultCard
      label={`poster ${index}`}
      title={`The Lighthouse Keeper, part ${index + 1}`}
      subtitle={index % 3 === 0 ? undefined : `${1980 + index}`}
      placeholder={<Picture />}
      overlay={index === 1 && <div style={{ padding: 8 }}>New</div>}
    />
  </div>
));

const actors = ['Ada Lovelace', 'Maximiliane von Hohenberg-Sternfeld', '', 'Émile'].map(
  (name, index) => (
    <CastMemberCard
      key={name}
      name={name}
      role={index === 2 ? undefined : 'The keeper of the lighthouse'}
      photo={index === 3 ? <Picture /> : undefined}
    />
  ),
);

function Picture(size: Pick<CSSProperties, 'width' | 'height'>) {
  return <div style={{ ...size, background: 'linear-gradient(160deg, #3a5a80, #18202f)' }} />;
}
