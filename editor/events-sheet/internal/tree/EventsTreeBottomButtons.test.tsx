// @vitest-environment happy-dom
import { screen } from '@testing-library/react';
import { TutorialContext } from '@ui/status/TutorialContext';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it } from 'vitest';
import type { Sheet } from '../model/Sheet';
import { SheetContext } from '../model/useSheet';
import { EventsTreeBottomButtons } from './EventsTreeBottomButtons';

// Passing `isEmpty` as false renders the hints and not the placeholder. An empty object can stand
// in for the sheet because its events are read on a click on an add button, which this test does
// not do.
it('suggests the tutorial on events below those of the user, until it is hidden', async () => {
  // The id has to equal `introductionId` in the component.
  const tutorials = [{ id: 'the-events', link: 'https://tutorials.test/events' }];
  const { user } = renderWidget(
    <TutorialContext value={{ tutorials, fetchTutorials() {} }}>
      <SheetContext value={{} as Sheet}>
        <EventsTreeBottomButtons isEmpty={false} />
      </SheetContext>
    </TutorialContext>,
  );
  // Throws when the button is missing, so this line is a check too.
  screen.getByRole('button', { name: 'Tutorial' });
  await user.click(screen.getByRole('button', { name: 'Hide' }));
  expect(screen.queryByRole('button', { name: 'Tutorial' })).toBeNull();
});
