import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { CastMemberCard } from './cast_member_card.tsx';
import { SearchResultCard } from './search_result_card.tsx';

const { render } = testRoot();

test('what can have the focus on a card says what is written below it', async () => {
  render(
    <>
      <SearchResultCard title="Grey Point" subtitle="2021" placeholder="" onSelect={() => {}} />
      <CastMemberCard name="Ada Lind" role="Vera" />
    </>,
  );
  await expect.element(page.getByRole('button', { name: 'Grey Point, 2021' })).toBeVisible();
  await expect.element(page.getByRole('group', { name: 'Ada Lind, Vera' })).toBeVisible();
});
