import { clockProvider } from '../../../core/environment/clock.ts';
import {
  type AddedSource,
  type AdditionOptions,
  newSourceId,
} from '../../../indexing/editing/add_source.ts';
import { useLeavingSignal } from '../../../orvy_design/pages/use_leaving_signal.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import { SourceAddResultArgs } from '../source_add_result_args.ts';
import { useActivityIndicatorHold } from '../use_activity_indicator_hold.ts';
import { type NeededTexts, useSourceForm } from './use_source_form.ts';

interface Addition {
  readonly kind: SourceAddResultArgs['kind'];
  readonly name: string;
  /** Gets the address as it is complete. */
  readonly add: (address: string, options: AdditionOptions) => Promise<AddedSource>;
}

/** Adds the source that somebody typed, and leads on to what came of it. */
export function useSourceAddition(onDone: (() => void) | undefined) {
  const { isShown, submit, ...form } = useSourceForm();
  const providers = useProviders();
  const router = useRouter();
  const isTv = useIsTvLayout();
  const leaving = useLeavingSignal();
  useActivityIndicatorHold(form.isBusy);

  const addAndWait = async (address: string, { kind, add }: Addition): Promise<void> => {
    const { record, validation } = await add(address, { signal: leaving() });
    if (!isShown()) return;
    const { ok, errorCode: code, message } = validation;
    const validationNote = ok ? undefined : { code, message };
    const args = new SourceAddResultArgs(kind, { validationNote });
    if (!onDone) router.go(resultLocation(record.id), args);
    else {
      // The form closes first: a second source would come of typing into it again.
      onDone();
      if (!ok) void router.push(resultLocation(record.id), args);
    }
  };

  const addAtOnce = (address: string, { kind, name, add }: Addition): void => {
    const id = newSourceId(name.trim(), providers.read(clockProvider)());
    const pendingSave = add(address, { id });
    // The next page tells of a failure, but it may come before that page does.
    pendingSave.catch(() => undefined);
    router.go(resultLocation(id), new SourceAddResultArgs(kind, { pendingSave }));
  };

  return {
    ...form,
    submit: (needed: NeededTexts, addition: Addition): void => {
      submit(needed, async (address) => {
        // On a TV nobody is kept waiting in a form.
        if (isTv && !onDone) addAtOnce(address, addition);
        else await addAndWait(address, addition);
      });
    },
  };
}

function resultLocation(sourceId: string): string {
  return `/settings/sources/add-result/${encodeURIComponent(sourceId)}`;
}
