import { clockProvider } from '../../../core/environment/clock.ts';
import {
  type AddedSource,
  type AdditionOptions,
  newSourceId,
} from '../../../indexing/editing/add_source.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import { SourceAddResultArgs } from '../source_add_result_args.ts';
import { useActivityIndicatorHold } from '../use_activity_indicator_hold.ts';
import { useLeavingSignal } from './use_leaving_signal.ts';
import { type SourceFormCompletion, useSourceForm } from './use_source_form.ts';

interface Addition {
  readonly kind: SourceAddResultArgs['kind'];
  readonly name: string;
  readonly add: (options: AdditionOptions) => Promise<AddedSource>;
}

/** Adds the source that somebody typed, and leads on to what came of it. */
export function useSourceAddition(onDone: SourceFormCompletion | undefined) {
  const { isBusy, errorText, isShown, submit } = useSourceForm();
  const providers = useProviders();
  const router = useRouter();
  const isTv = useIsTvLayout();
  const leaving = useLeavingSignal();
  useActivityIndicatorHold(isBusy);

  const openResult = (id: string, args: SourceAddResultArgs) =>
    router.go(`/settings/sources/add-result/${encodeURIComponent(id)}`, args);

  const addAndWait = async ({ kind, add }: Addition): Promise<void> => {
    const { record, validation } = await add({ signal: leaving() });
    if (!isShown()) return;
    if (onDone) {
      onDone(record.health === 'healthy' ? undefined : record.id);
      return;
    }
    const { ok, errorCode: code, message } = validation;
    const validationNote = ok ? undefined : { code, message };
    openResult(record.id, new SourceAddResultArgs(kind, { validationNote }));
  };

  const addAtOnce = ({ kind, name, add }: Addition): void => {
    const id = newSourceId(name.trim(), providers.read(clockProvider)());
    const pendingSave = add({ id });
    // The next page tells of a failure, but it may come before that page does.
    pendingSave.catch(() => undefined);
    openResult(id, new SourceAddResultArgs(kind, { pendingSave }));
  };

  return {
    isBusy,
    errorText,
    submit: (url: string, addition: Addition): void => {
      submit(url, async () => {
        // On a TV nobody is kept waiting in a form.
        if (isTv && !onDone) addAtOnce(addition);
        else await addAndWait(addition);
      });
    },
  };
}
