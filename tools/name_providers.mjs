const NAMING = '/src/platform/providers/name_providers.ts';
const EXPORTED_PROVIDER = /^export const (\w+Provider)\b/gm;

/**
 * Lets providers know what they are called, so that a report can say which one failed.
 * @returns {import('vite').Plugin}
 */
export function nameProviders() {
  return {
    name: 'name-providers',
    // The host's programs use a few of these modules and no provider: they need no more of them.
    applyToEnvironment: ({ name }) => name !== 'host',
    transform: {
      filter: { id: /\/src\/.*\.tsx?$/, code: /^export const \w+Provider\b/m },
      handler(code) {
        const names = Array.from(code.matchAll(EXPORTED_PROVIDER), ([, name]) => name);
        const call = `nameProviders({ ${names.join(', ')} });`;
        return {
          code: `${code}\nimport { nameProviders } from '${NAMING}';\n${call}\n`,
          map: null,
        };
      },
    },
  };
}
