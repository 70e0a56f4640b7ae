import { expect, it } from 'vitest';
import { cdp } from 'vitest/browser';
import { testRoot } from '../testing/test_root.ts';
import { useReducedMotion } from './reduced_motion.ts';

const { host, render } = testRoot();

it('follows what the system asks for', async () => {
  function Wish() {
    return useReducedMotion() ? 'still' : 'moving';
  }
  render(<Wish />);
  await expect.poll(() => host.textContent).toBe('moving');
  await emulate('reduce');
  await expect.poll(() => host.textContent).toBe('still');
  await emulate('');
  await expect.poll(() => host.textContent).toBe('moving');
});

async function emulate(value: string): Promise<void> {
  // The types of this session belong to a package that we do without.
  const browser: unknown = cdp();
  const { send } = browser as { send: (command: string, values: object) => Promise<unknown> };
  const features = [{ name: 'prefers-reduced-motion', value }];
  await send('Emulation.setEmulatedMedia', { features });
}
