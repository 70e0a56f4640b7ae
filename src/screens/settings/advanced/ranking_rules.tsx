/*
 * Edits the ordered list of rules by which streams are ranked. The list comes from the settings
 * or, if none is stored, from the defaults. Moving, removing, adding and choosing a value each
 * build a whole new list and save it; no copy is kept here, so the rows follow the settings.
 * Criteria that are not in the list are offered below it.
 */
import add from '@material-symbols/svg-400/rounded/add.svg';
import close from '@material-symbols/svg-400/rounded/close.svg';
import info from '@material-symbols/svg-400/rounded/info.svg';
import restore from '@material-symbols/svg-400/rounded/restart_alt.svg';
import { DEFAULT_RANKING_RULES } from '../../../catalog/ranking/ranking_rules.ts';
import { SortingCriterion, type SortingRule } from '../../../core/settings/sorting_rule.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { IconButton } from '../../../orvy_design/controls/icon_button.tsx';
import { ActionRow } from '../../../orvy_design/rows/action_row.tsx';
import { LabelNote } from '../../../orvy_design/rows/label_note.tsx';
import { MovableList } from '../../../orvy_design/rows/movable_list.tsx';
import { RowWithControls } from '../../../orvy_design/rows/row_with_controls.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { SettingsRow } from '../../../orvy_design/rows/settings_row.tsx';
import { useAppSettings, useSettingsChange } from '../use_app_settings.ts';
import { rankingRuleTexts } from './ranking_rule_texts.ts';
import { RankingRuleValueField } from './ranking_rule_value_field.tsx';

/** What decides which stream of a title plays, in the order in which it decides. */
export function RankingRules() {
  const texts = useTexts();
  const { settings: words, common } = texts;
  const { sortingRules, adaptiveStreaming } = useAppSettings();
  const { save } = useSettingsChange();
  // Only a missing list falls back to the defaults. An empty one is a choice of its own: it stays
  // empty and shows the note that nothing is ranked.
  const rules = sortingRules ?? DEFAULT_RANKING_RULES;
  // Undefined takes the stored list away, which brings the defaults back and hides the row that
  // restores them. Any edit of the defaults stores a full list, even if it happens to equal them.
  const saveRules = (changed: readonly SortingRule[] | undefined) =>
    save({ sortingRules: changed });
  // Only these can be added, which keeps each criterion from entering the list twice through this
  // page.
  const unused = SortingCriterion.values.filter(
    (criterion) => !rules.some((rule) => rule.criterion === criterion),
  );
  // The criterion can be the key because it occurs once. The rule itself travels along, so that
  // after a move the new order is read straight from the items.
  const items = rules.map((rule) => ({
    rule,
    key: rule.criterion,
    name: rankingRuleTexts(texts, rule.criterion).title,
  }));
  // Removing and changing find their rule by identity, which works because the items hold the very
  // objects of the list. When a value is cleared, the rule is saved without that field: a rule for
  // quality goes from a criterion with "1080p" to the criterion alone.
  return (
    <SectionCard title={words.ranking}>
      <LabelNote text={words.rankingDetail} inset="10px 16px" />
      <MovableList items={items} onMoved={(moved) => saveRules(moved.map(({ rule }) => rule))}>
        {({ rule, key, name }, mover) => (
          <RowWithControls
            hasDivider
            controls={
              <>
                <IconButton
                  icon={close}
                  iconSize={20}
                  label={common.remove(name)}
                  onPressed={() => saveRules(rules.filter((each) => each !== rule))}
                />
                {mover}
              </>
            }
          >
            <Rule
              rule={rule}
              onChanged={(value) =>
                saveRules(
                  rules.map((each) =>
                    each === rule
                      ? { criterion: key, ...(value !== undefined && { value }) }
                      : each,
                  ),
                )
              }
            />
          </RowWithControls>
        )}
      </MovableList>
      {rules.length === 0 && <LabelNote text={words.noRanking} inset="10px 16px" />}
      {unused.map((criterion) => {
        // An added rule goes to the end without a value, so it decides last and by its default
        // preference until people move or change it.
        const { title } = rankingRuleTexts(texts, criterion);
        return (
          <ActionRow
            key={criterion}
            label={`ranking:add:${criterion}`}
            icon={add}
            title={title}
            onTap={() => saveRules([...rules, { criterion }])}
          />
        );
      })}
      {sortingRules && (
        <ActionRow
          label="ranking:default"
          icon={restore}
          title={words.backToDefault}
          onTap={() => saveRules(undefined)}
        />
      )}
      {adaptiveStreaming && <LabelNote icon={info} text={words.adaptedOnPhone} inset="10px 16px" />}
    </SectionCard>
  );
}

/**
 * One rule of the list, with a choice only if its criterion takes a value. The texts are fetched
 * ahead of the early return, so the hook runs for both kinds.
 */
function Rule(props: { rule: SortingRule; onChanged: (value: string | undefined) => void }) {
  const { rule, onChanged } = props;
  const { title, values } = rankingRuleTexts(useTexts(), rule.criterion);
  if (!values) return <SettingsRow title={title} />;
  const { value } = rule;
  // A stored value without an option shows as itself. For a quality rule "720p" finds its label,
  // "1440p" would read "1440p", and undefined leaves the label to the default further down.
  const label = value === undefined ? undefined : (values.options.get(value) ?? value);
  return (
    <RankingRuleValueField
      title={title}
      currentLabel={label ?? values.defaultLabel}
      value={value}
      defaultLabel={values.defaultLabel}
      options={values.options}
      onChanged={onChanged}
    />
  );
}
