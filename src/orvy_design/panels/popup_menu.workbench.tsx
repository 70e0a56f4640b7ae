/*
 * Lets the popup menu be tried on the desktop and mobile surfaces, by a right click on a
 * paragraph.
 */
import info from '@material-symbols/svg-400/rounded/info.svg';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { InRouter } from '../../workbench/in_router.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { showPopupMenu } from './popup_menu.tsx';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Menu',
    surfaces: ['desktop', 'mobile'],
    render: () => (
      <InRouter>
        <MenuOpener />
      </InRouter>
    ),
  },
];

function MenuOpener() {
  const router = useRouter();
  const entries = ['More Info', 'Add to favorites'].map((text) => ({
    value: text,
    icon: info,
    text,
  }));
  return (
    <p
      style={{ height: 320 }}
      onContextMenu={(event) => {
        // Otherwise the browser's own context menu would open too.
        event.preventDefault();
        // clientX and clientY count from the window's corner, as the menu's place does, so no
        // scroll offset is added.
        void showPopupMenu(router, { x: event.clientX, y: event.clientY }, entries);
      }}
    >
      Right click
    </p>
  );
}
