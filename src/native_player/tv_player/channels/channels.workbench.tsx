/*
 * Shows the channels panel of a TV by itself, with answers made up in memory. A button hands a
 * pretended session to showChannels, which first asks it for the groups and then for the channels
 * of one of them. Both answers rest on one table: a group's size, written as text, is its id, and
 * the channels are counted out from that id again.
 */
import { FilledButton } from '../../../orvy_design/controls/button.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { InRouter } from '../../../workbench/in_router.tsx';
import type { WorkbenchItem } from '../../../workbench/workbench_item.ts';
import type { ChannelGroups, ListedChannel } from '../session/channel_answers.ts';
import type { TvSession } from '../session/tv_session.ts';
import { showChannels } from './channels_panel.tsx';

/** The app answers with no more than the largest one. */
const GROUPS = {
  20: 'Nature',
  60: 'Divertissement et séries',
  300: 'Informations internationales',
};

export const items: readonly WorkbenchItem[] = [
  {
    name: "Channels in a TV's player",
    surfaces: ['tv'],
    render: () => (
      <InRouter>
        <Channels />
      </InRouter>
    ),
  },
];

/**
 * The session stands further down in the module. That works because it is only read when the
 * button is pressed, long after the module has run.
 */
function Channels() {
  const layers = useRouter();
  return (
    <div style={{ display: 'grid', placeContent: 'center', height: '100%' }}>
      <FilledButton onPressed={() => void showChannels(layers, session)}>Channels</FilledButton>
    </div>
  );
}

const session = {
  order: {
    wishes: { interfaceLanguage: 'en' },
    words: { liveChannelsTitle: 'Channels', liveNextTemplate: 'Next: {title}' },
  },
  questions: {
    groups: async (): Promise<ChannelGroups> => ({
      activeGroupId: '300',
      groups: Object.entries(GROUPS).map(([size, title]) => ({
        id: size,
        title,
        channelCount: Number(size),
        countLabel: `${size} channels`,
        isFavorites: false,
      })),
    }),
    // The id '300' makes 300 channels, numbered 1 to 300. Index 150, which is Channel 151, is the
    // present one, so the list opens far from its top.
    channels: async (group: string): Promise<readonly ListedChannel[]> =>
      Array.from({ length: Number(group) }, (_, index) => ({
        id: `${group}-${index}`,
        name: `Channel ${index + 1}`,
        number: index + 1,
        nowTitle: 'The evening news',
        nextTitle: 'The weather',
        nowProgress: 0.4,
        isCurrent: group === '300' && index === 150,
        isFavorite: index % 7 === 0,
      })),
  },
} as unknown as TvSession;
