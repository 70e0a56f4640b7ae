import { fileURLToPath } from 'node:url';

const NAMING = fileURLToPath(
  new URL('../src/platform/providers/name_providers.ts', import.meta.url),
);
const EXPORTED_PROVIDER = /^export const (\w+Provider)\b/gm;

/**
 * Lets providers know what they are called, so that a report can say which one failed.
 * @returns {import('vite').Plugin}
 */
export function nameProviders() {
  return {
    name: 'name-providers',
    transform: {
      filter: { id: /\/src\/.*\.tsx?$/, code: /^export const \w+Provider\b/m },
      handler(code) {
        const names = Array.from(code.matchAll(EXPORTED_PROVIDER), ([, name]) => name);
        const call = `nameProviders({ ${names.join(', ')} });`;
        return {
          code: `${code}\nimport { nameProviders } from ${JSON.stringify(NAMING)};\n${call}\n`,
          map: null,
        };
      },
    },
  };
}
