/*
 * Puts one item on the TV workbench: a brand backdrop with two buttons that lay black over it and
 * take it away again.
 */
import { useState } from 'react';
import { Row } from '../../workbench/layout.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { BrandBackdrop } from '../backdrop/brand_backdrop.tsx';
import { FilledButton } from '../controls/button.tsx';
import { TvShellLayer } from './tv_shell_layer.tsx';
import { TvShellLayerRequests } from './tv_shell_layer_requests.ts';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Black layer of the TV shell',
    surfaces: ['tv'],
    render: () => (
      <BrandBackdrop>
        <BlackLayer />
      </BrandBackdrop>
    ),
  },
];

function BlackLayer() {
  // The store also serves as its own owner, since any object may ask. Owners sit in a set, so
  // asking twice still takes one giving up.
  const [requests] = useState(() => new TvShellLayerRequests());
  return (
    <>
      <TvShellLayer requests={requests} />
      <div style={{ position: 'relative' }}>
        <Row>
          <FilledButton onPressed={() => requests.add(requests)}>Ask for black</FilledButton>
          <FilledButton onPressed={() => requests.remove(requests)}>Give it up</FilledButton>
        </Row>
      </div>
    </>
  );
}
