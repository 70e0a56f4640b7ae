/*
 * Starts the import in an effect and shows a loader until the promise settles. A result and a
 * rejection end in the same kind of panel, with the same button to the sources, and differ in
 * tone, icon and text.
 */
import check from '@material-symbols/svg-400/rounded/check_circle-fill.svg';
import errorIcon from '@material-symbols/svg-400/rounded/error-fill.svg';
import { useEffect, useState } from 'react';
import { describeErrorMessage } from '../../../core/errors/describe_error.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import {
  importStremioAddons,
  type StremioAddonImportRow,
  type StremioImportResult,
} from '../../../indexing/editing/import_stremio_addons.ts';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { LoadingSection } from '../loading_section.tsx';

/**
 * Unset until the import settles, which is what keeps the loader up.
 */
type Outcome = { readonly result: StremioImportResult } | { readonly error: unknown };

/** Imports what was chosen as soon as it is shown, and tells what came of it. */
export function StremioImportRun({ rows }: { rows: readonly StremioAddonImportRow[] }) {
  const texts = useTexts();
  const { stremioImport: words, sourcePages } = texts;
  const providers = useProviders();
  const router = useRouter();
  const [outcome, setOutcome] = useState<Outcome>();
  // The effect compares the rows by identity. The caller has to pass the same array on each
  // render, since a new one with equal content would start another import.
  useEffect(() => {
    importStremioAddons(providers, rows).then(
      (result) => setOutcome({ result }),
      (error: unknown) => setOutcome({ error }),
    );
  }, [providers, rows]);

  if (!outcome) return <LoadingSection title={words.importing} />;
  const primaryAction = {
    label: sourcePages.toSources,
    focusId: 'stremio-import:to-sources',
    onPressed: () => router.go('/settings/sources'),
  };
  // Here the import as a whole was rejected. Addons that failed one by one are listed in the
  // result instead and lead to the warning below.
  if ('error' in outcome) {
    return (
      <OrvyStatePanel
        density="section"
        tone="error"
        icon={errorIcon}
        title={words.importFailed}
        message={describeErrorMessage(texts, outcome.error)}
        primaryAction={primaryAction}
      />
    );
  }
  const { imported, failed } = outcome.result;
  // A summary comes first, then a line for each failed addon, so two failures give three lines.
  // The text is built even without failures but shown only if there are some.
  const failures = [
    words.importFailures(failed.length),
    ...failed.map(({ name, error }) => `${name} – ${describeErrorMessage(texts, error)}`),
  ];
  return (
    <OrvyStatePanel
      density="section"
      tone={failed.length > 0 ? 'warning' : 'neutral'}
      icon={failed.length > 0 ? errorIcon : check}
      title={words.imported(imported)}
      message={failed.length > 0 ? failures.join('\n') : undefined}
      primaryAction={primaryAction}
    />
  );
}
