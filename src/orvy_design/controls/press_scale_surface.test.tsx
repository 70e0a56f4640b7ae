import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { PressScaleSurface } from './press_scale_surface.tsx';

const { host, render } = testRoot();

it('draws the focus that the keyboard brings, and takes Enter once', async () => {
  const onTap = vi.fn<() => void>();
  render(
    <PressScaleSurface isFocusable label="Card" onTap={onTap}>
      {(isFocused) => <span>{isFocused ? 'focused' : 'resting'}</span>}
    </PressScaleSurface>,
  );
  await userEvent.click(page.getByRole('button', { name: 'Card' }));
  expect(host.textContent).toBe('resting');
  (document.activeElement as HTMLElement).blur();
  await userEvent.keyboard('{Tab}{Enter}');
  expect(host.textContent).toBe('focused');
  expect(onTap).toHaveBeenCalledTimes(2);
});
