/*
 * A row that shows what a rule prefers now and opens a bottom sheet to change it. It keeps no
 * state: the choice goes to the caller, whose next value comes back through the props.
 */
import { showBottomSheet } from '../../../orvy_design/panels/bottom_sheet.tsx';
import { ChoiceGroup } from '../../../orvy_design/rows/choice_group.tsx';
import { SettingsRow } from '../../../orvy_design/rows/settings_row.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';

interface RankingRuleValueFieldProps {
  readonly title: string;
  /**
   * Separate from the options, because a stored value may have no option and still needs a text in
   * the row.
   */
  readonly currentLabel: string;
  readonly value: string | undefined;
  /** Stands for no value. */
  readonly defaultLabel: string;
  readonly options: ReadonlyMap<string, string>;
  readonly onChanged: (value: string | undefined) => void;
}

/** What a ranking rule prefers; a sheet offers the choice. */
export function RankingRuleValueField(props: RankingRuleValueFieldProps) {
  const { title, currentLabel, value, defaultLabel, options, onChanged } = props;
  const router = useRouter();
  // Picking "1080p" closes the sheet with an object holding that value, and picking the default
  // closes it with an object whose value is undefined.
  const ask = async (): Promise<void> => {
    // Wrapped, since closing the sheet otherwise is no choice.
    const choice = await showBottomSheet<{ value: string | undefined }>(router, (close) => (
      <ChoiceGroup
        autofocus
        options={[
          { value: undefined, label: defaultLabel },
          ...[...options].map(([each, label]) => ({ value: each, label })),
        ]}
        selected={value}
        onKept={close}
        onChanged={(chosen) => close({ value: chosen })}
      />
    ));
    // Tests the wrapper and not the value inside, so the default also gets through and clears the
    // preference. Dismissing the sheet gives no object, and the rule stays as it is.
    if (choice) onChanged(choice.value);
  };
  return <SettingsRow title={title} subtitle={currentLabel} hasChevron onTap={() => void ask()} />;
}
