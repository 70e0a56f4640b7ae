import { createRoot } from 'react-dom/client';
import { expect, it } from 'vitest';
import { cdp } from 'vitest/browser';
import { useReducedMotion } from './reduced_motion.ts';

it('follows what the system asks for', async () => {
  const element = document.createElement('div');
  function Wish() {
    return useReducedMotion() ? 'still' : 'moving';
  }
  createRoot(element).render(<Wish />);
  await expect.poll(() => element.textContent).toBe('moving');
  await emulate('reduce');
  await expect.poll(() => element.textContent).toBe('still');
  await emulate('');
  await expect.poll(() => element.textContent).toBe('moving');
});

async function emulate(value: string): Promise<void> {
  // The types of this session belong to a package that we do without.
  const browser: unknown = cdp();
  const { send } = browser as { send: (command: string, values: object) => Promise<unknown> };
  const features = [{ name: 'prefers-reduced-motion', value }];
  await send('Emulation.setEmulatedMedia', { features });
}
