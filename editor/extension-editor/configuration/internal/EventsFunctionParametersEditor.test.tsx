// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { addParameter, removeParameter } from '@editor/extensions/edits/parameters';
import { ExtensionScopeContainers } from '@editor/project/scope/ExtensionScopeContainers';
import { act, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it } from 'vitest';

globalThis.vn = createCoreLibrary();
const { EventsFunctionParametersEditor } = await import('./EventsFunctionParametersEditor');

it('gives what is being typed to its parameter, when an agent deletes the one above', async () => {
  const project = new vn.Project();
  const eventsFunctionsExtension = project.insertNewEventsFunctionsExtension('Tides', 0);
  const eventsFunction = eventsFunctionsExtension.getEventsFunctions().insertNewEventsFunction('Rise', 0);
  const scope = { project, eventsFunctionsExtension, eventsFunction };
  const accessor = new ExtensionScopeContainers().makeAccessor(scope);
  const [height] = ['Height', 'Speed', 'Moon'].map((name) =>
    addParameter(accessor, { name, type: 'number' }),
  );
  const { user } = renderWidget(<EventsFunctionParametersEditor accessor={accessor} />);
  await user.type(screen.getByDisplayValue('Speed'), 'OfWater');
  act(() => removeParameter(accessor, height!, { origin: 'tool' }));
  await user.tab();
  const names = eventsFunction.getParameters().parameters.map((parameter) => parameter.getName());
  expect(names).toEqual(['SpeedOfWater', 'Moon']);
});
