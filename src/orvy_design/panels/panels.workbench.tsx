/*
 * Offers the workbench three samples: a panel that slides over the page, a draggable sheet, and
 * surfaces laid out side by side. The first two put an opener inside InRouter, because opening a
 * layer takes a page or a router from the hooks. An opener keeps no state of its own: a press
 * calls a show function, and the content built there gets a close function for its buttons.
 */
import { usePage, useRouter } from '../../platform/navigator/use_page.ts';
import { InRouter } from '../../workbench/in_router.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { BrandBackdrop } from '../backdrop/brand_backdrop.tsx';
import { FilledButton, OutlinedButton } from '../controls/button.tsx';
import { InputField } from '../controls/input_field.tsx';
import { radii } from '../theme/app_theme.ts';
import { SheetHeader, showDraggableSheet } from './draggable_sheet.tsx';
import { RaisedFormCard } from './raised_form_card.tsx';
import { showSidePanel } from './side_panel.tsx';
import { SurfacePanel } from './surface_panel.tsx';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Side panel',
    render: () => (
      <InRouter>
        <SidePanelOpener />
      </InRouter>
    ),
  },
  {
    name: 'Draggable sheet',
    render: () => (
      <InRouter>
        <SheetOpener />
      </InRouter>
    ),
  },
  {
    name: 'Panels',
    // Nothing here opens a layer, so it stands without InRouter. The first surface leaves out its
    // fill and the second sets one, which shows both looks on the same backdrop.
    render: () => (
      <BrandBackdrop>
        <div style={{ display: 'grid', gap: 24, maxWidth: 520, padding: 24 }}>
          <SurfacePanel padding={20} cornerRadius={radii.panel}>
            Half transparent
          </SurfacePanel>
          <SurfacePanel padding={20} cornerRadius={radii.panel} fill="#090b11f1">
            As a dialog
          </SurfacePanel>
          <RaisedFormCard>
            <div style={{ display: 'grid', gap: 20 }}>
              <InputField label="E-mail" />
              <FilledButton onPressed={() => {}}>Sign in</FilledButton>
            </div>
          </RaisedFormCard>
        </div>
      </BrandBackdrop>
    ),
  },
];

function SidePanelOpener() {
  const page = usePage();
  // Without a page a press does nothing. The promise, which ends when the panel closes, is dropped
  // on purpose.
  const open = () =>
    page &&
    void showSidePanel(
      page,
      (close) => (
        <div style={{ width: 320, height: '100%', padding: 24, background: 'var(--surface-card)' }}>
          <FilledButton autoFocus onPressed={() => close()}>
            Close
          </FilledButton>
        </div>
      ),
      { autoDismissMs: 8000 },
    );
  // The label repeats the 8000 ms given above, so change the two together.
  return <FilledButton onPressed={open}>Open for 8 s</FilledButton>;
}

function SheetOpener() {
  const router = useRouter();
  // Both buttons share these limits and differ in the number of rows alone, 3 or 40.
  const open = (rows: number) =>
    void showDraggableSheet(router, { initial: 0.5, min: 0.3, max: 0.92 }, (close) => (
      <>
        <SheetHeader title="Try another source" onClose={close} />
        <div style={{ display: 'grid', gap: 6, padding: 16 }}>
          {Array.from({ length: rows }, (_, index) => (
            <OutlinedButton key={index} onPressed={() => close()}>
              Source {index + 1}
            </OutlinedButton>
          ))}
        </div>
      </>
    ));
  return (
    <div style={{ display: 'grid', placeContent: 'center', gap: 12, height: '100%' }}>
      <FilledButton onPressed={() => open(3)}>A short list</FilledButton>
      <FilledButton onPressed={() => open(40)}>A long list</FilledButton>
    </div>
  );
}
