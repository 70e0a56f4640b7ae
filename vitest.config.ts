import { resolve } from 'node:path';
import react from '@vitejs/plugin-react';
import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { findBrowser } from './tools/find_browser.mjs';
import { nameProviders } from './tools/name_providers.mjs';

export default defineConfig({
  test: {
    // Only tests that fail show what they and the app have said.
    silent: 'passed-only',
    projects: [
      {
        plugins: [nameProviders()],
        test: {
          name: 'logic',
          sequence: { groupOrder: 0 },
          include: ['{src,host,tools,test}/**/*.test.ts'],
          exclude: ['**/node_modules/**', '**/*.journey.test.ts'],
          environment: 'node',
          globalSetup: ['test/build_host.ts'],
          setupFiles: ['test/patient_waits.ts'],
          testTimeout: 60_000,
          hookTimeout: 60_000,
          // A busy machine takes longer than the usual second.
          expect: { poll: { timeout: 10_000 } },
        },
      },
      {
        // The whole program as it was last built: `npm test` builds it first.
        test: {
          name: 'journeys',
          // Each has a host and a browser of its own.
          maxWorkers: 3,
          sequence: { groupOrder: 2 },
          include: ['{src,test}/**/*.journey.test.ts'],
          // The host that the logic tests build for themselves has no page beside it.
          env: { ORVY_HOST_BUILD: resolve('dist/host') },
          environment: 'node',
          // Whole devices start and end, on a machine that may be busy.
          testTimeout: 300_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 60_000 } },
        },
      },
      {
        plugins: [react()],
        // Named here, since a package found in the middle of a run brings a second React.
        optimizeDeps: {
          include: [
            '@sentry/browser',
            'react',
            'react/jsx-dev-runtime',
            'react-dom',
            'react-dom/client',
            'motion',
            'motion/react',
            '@floating-ui/react',
          ],
        },
        test: {
          name: 'views',
          // One after the other, or the browser waits for the rest and misses keys and focus.
          sequence: { groupOrder: 1 },
          include: ['src/**/*.test.tsx'],
          setupFiles: ['test/patient_waits.ts'],
          expect: { poll: { timeout: 10_000 } },
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({ launchOptions: { executablePath: findBrowser() } }),
            instances: [{ browser: 'chromium', viewport: { width: 960, height: 540 } }],
          },
        },
      },
    ],
  },
});
