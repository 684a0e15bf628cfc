// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';

// The library has to be global before the modules of the dialog load. Static imports would run
// before this assignment, hence the dynamic import below.
globalThis.vn = createCoreLibrary();
const { EventsFunctionExtractorDialog } = await import('./EventsFunctionExtractorDialog');

it('creates no second function of a name that an agent has used meanwhile', async () => {
  const project = new vn.Project();
  const layout = project.insertNewLayout('Level', 0);
  const onCreate = vi.fn();
  const { user } = renderWidget(
    <EventsFunctionExtractorDialog
      projectScopedContainersAccessor={new ProjectScopedContainersAccessor({ project, layout })}
      serializedEvents={[]}
      outerEvents={[]}
      onCreate={onCreate}
      onClose={() => {}}
    />,
  );
  // Added behind the back of the open dialog, which doesn't render again and still offers
  // "MyFunction" in "MyExtension".
  const extension = project.insertNewEventsFunctionsExtension('MyExtension', 0);
  extension.getEventsFunctions().insertNewEventsFunction('MyFunction', 0);
  const create = screen.getByRole('button', { name: 'Create' });
  await user.click(create);
  // The first click only renames the function, so that the user can see the new name.
  expect(onCreate).not.toHaveBeenCalled();
  expect(screen.getByDisplayValue('MyFunction2')).toBeTruthy();
  // "MyFunction2" is free, so the second click creates it.
  await user.click(create);
  expect(onCreate).toHaveBeenCalledOnce();
});
