/*
 * Shows the phone and desktop scaffolds in the workbench with a search made of local state, so
 * neither router nor providers are needed. The path and the text decide everything: which page is
 * on top, whether the shell is bare, and what the panel below the field shows.
 */
import { useRef, useState } from 'react';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { channelOf } from '../../live/catalog/testing/channels.ts';
import { TextButton } from '../../orvy_design/controls/button.tsx';
import type { DeviceKind } from '../../platform/host/device.ts';
import { ProfileAvatar } from '../../screens/profiles/profile_avatar.tsx';
import { searchResultItemsOfChannels } from '../../screens/search/search_result_item.ts';
import { Column } from '../../workbench/layout.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { DesktopShellScaffold } from './desktop/desktop_shell_scaffold.tsx';
import { MobileShellScaffold } from './mobile/mobile_shell_scaffold.tsx';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Shell with a search',
    surfaces: ['mobile', 'desktop'],
    render: ({ surface }) => <Shell surface={surface} />,
  },
];

const texts = lookupOrvyL10n('en');
/**
 * The last name is there to show how a row copes with text that doesn't fit.
 */
const names = ['News 24', 'World News', 'A channel whose name is longer than its row is wide'];
/**
 * The index serves as the id, which keeps the three rows distinct.
 */
const suggestions = searchResultItemsOfChannels(
  names.map((name, index) => channelOf(`${index}`, { name, groupName: 'World' })),
  texts,
);
/**
 * These buttons lie in the page itself, so there is a way back from /player, where the shell is
 * bare.
 */
const pages = ['/home', '/search', '/details/1', '/player'];

function Shell({ surface }: { surface: DeviceKind }) {
  const [path, setPath] = useState('/home');
  // Its length selects the state of the panel: empty closes it, one letter such as "n" shows it
  // loading, and two such as "ne" show the three channels, whatever the letters are.
  const [text, setText] = useState('');
  const [highlightedIndex, highlight] = useState(-1);
  const field = useRef<HTMLInputElement>(null);
  const Scaffold = surface === 'desktop' ? DesktopShellScaffold : MobileShellScaffold;
  // An empty text closes the panel, so this stands for submitting, opening and dismissing alike.
  const clear = () => setText('');
  return (
    <Scaffold
      path={path}
      isBare={path === '/player'}
      profileChip={<ProfileAvatar profile={{ name: 'Anna', avatarKey: '' }} size={36} />}
      onNavigate={setPath}
      search={{
        text,
        hint: 'A letter looks for ever, two find something',
        field,
        suggestions: text.length > 1 ? suggestions : [],
        isLoading: text.length === 1,
        isPanelOpen: text !== '',
        highlightedIndex,
        type: setText,
        // Nothing to do: the panel follows from the text alone, so there is no dismissed state to
        // undo.
        reopen: () => {},
        submit: clear,
        submitHighlighted: clear,
        open: clear,
        dismiss: clear,
        highlight,
        moveHighlight: (step) => highlight((index) => index + step),
      }}
    >
      <div style={{ paddingTop: 100 }}>
        <Column>
          {pages.map((page) => (
            <TextButton key={page} onPressed={() => setPath(page)}>
              {page}
            </TextButton>
          ))}
        </Column>
      </div>
    </Scaffold>
  );
}
