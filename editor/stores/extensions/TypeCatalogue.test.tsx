// @vitest-environment happy-dom
import { msg } from '@foundation/i18n';
import { Store } from '@foundation/Store';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it } from 'vitest';
import { TypeCatalogue } from './TypeCatalogue';

it('chooses nothing else while what was chosen is still to come', async () => {
  const chosen: string[] = [];
  // Replaced in onChoose by the resolver of the newest promise, so the test decides when a choice
  // is over.
  let finish = () => {};
  const entry = {
    ...{ type: 'Sprite', name: 'Sprite', fullName: 'Sprite', shortDescription: '', previewIconUrl: '' },
    ...{ category: '', tags: [], chips: [], isDisabled: false },
  };
  const { user } = renderWidget(
    <TypeCatalogue
      kind="object"
      entries={[entry]}
      search={new Store({ searchText: '', category: '' })}
      searchBarId="search"
      searchPlaceholder={msg('Search objects')}
      tutorialId=""
      isLoading={false}
      error={null}
      onRetry={() => {}}
      onChoose={(type) => {
        chosen.push(type);
        return new Promise((resolve) => {
          finish = resolve;
        });
      }}
    />,
  );
  // The first Enter chooses the one entry that is found. The second comes while its promise is
  // pending and is dropped, hence a single "Sprite" below.
  await user.type(screen.getByPlaceholderText('Search objects'), 'sprite{Enter}{Enter}');
  expect(chosen).toEqual(['Sprite']);
  finish();
  // The focus is still in the search field and the promise is resolved, so the same key chooses
  // once more.
  await user.keyboard('{Enter}');
  expect(chosen).toEqual(['Sprite', 'Sprite']);
});
