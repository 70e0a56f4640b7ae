import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { nameProviders } from './tools/name_providers.mjs';

/** Programs of the host: the host itself and what runs beside it in threads and processes. */
const hostPrograms = {
  main: 'host/main.ts',
  database_worker: 'host/databases/database_worker.ts',
  job_worker: 'host/jobs/job_worker.ts',
  key_ring: 'host/secrets/key_ring.ts',
  media_engine: 'host/media/media_engine.ts',
};

/** Environment variables that the app is built with: see src/core/environment/build_settings.ts. */
const BUILD_SETTINGS = [
  'ORVY_AUDIENCE_SERVER',
  'ORVY_BACKEND',
  'ORVY_CATALOGUE_ADDON',
  'ORVY_CRASH_REPORT_',
  'ORVY_DISTRIBUTION',
  'ORVY_OTA_PUBLIC_KEYS',
  'ORVY_RELEASE_CHANNEL',
  'ORVY_SITE',
  'ORVY_STREMIO_ACCOUNTS',
  'ORVY_TRACES_SAMPLE_RATE',
];

/** Where page and host lie beside each other. */
const folder = process.env.ORVY_BUILD_FOLDER ?? 'dist';

/** What a browser loads. */
const page = {
  outDir: `${folder}/page`,
  target: 'chrome120',
  // Files come from this machine: few large ones are the fastest.
  chunkSizeWarningLimit: Infinity,
};

export default defineConfig({
  plugins: [react(), nameProviders()],
  envPrefix: BUILD_SETTINGS,
  builder: {},
  environments: {
    client: {
      build: {
        ...page,
        emptyOutDir: true,
        rolldownOptions: {
          input: 'index.html',
          output: {
            codeSplitting: {
              groups: [
                { name: 'start', tags: ['$initial'] },
                { name: 'shared', minShareCount: 2 },
              ],
            },
          },
        },
      },
    },
    // By itself, or all that it shows would count as shared.
    workbench: {
      consumer: 'client',
      build: {
        ...page,
        emptyOutDir: false,
        rolldownOptions: { input: 'workbench.html', output: { codeSplitting: false } },
      },
    },
    host: {
      consumer: 'server',
      build: {
        ssr: true,
        outDir: process.env.ORVY_HOST_BUILD ?? `${folder}/host`,
        emptyOutDir: true,
        target: 'node20',
        sourcemap: true,
        copyPublicDir: false,
        rolldownOptions: {
          input: hostPrograms,
          // All in one folder: programs find each other beside the code that starts them.
          output: { entryFileNames: '[name].js', chunkFileNames: '[name]-[hash].js' },
        },
      },
    },
  },
});
