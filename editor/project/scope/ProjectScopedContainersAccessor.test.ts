import { createCoreLibrary } from '@core/initialize';
import { expect, it } from 'vitest';
import { ExtensionScopeContainers } from './ExtensionScopeContainers';
import { ProjectScopedContainersAccessor } from './ProjectScopedContainersAccessor';

globalThis.vn = createCoreLibrary();

it('sees the scene as it is now, and local variables only inside their event', () => {
  const project = new vn.Project();
  const layout = project.insertNewLayout('Level', 0);
  const accessor = new ProjectScopedContainersAccessor({ project, layout });
  layout.getObjects().insertNewObject(project, 'Sprite', 'Hero', 0);
  project.getObjects().insertNewObject(project, 'Sprite', 'Score', 0);
  const names: string[] = [];
  accessor.forEachObject((object) => names.push(object.getName()));
  expect(names).toEqual(['Score', 'Hero']);

  const event = layout.getEvents().insertNewEvent(project, 'BuiltinCommonInstructions::Standard', 0);
  event.getVariables().insertNew('Local', 0);
  const inner = accessor.makeNewProjectScopedContainersWithLocalVariables(event);
  expect([accessor, inner].map((each) => each.get().getVariablesContainersList().has('Local'))).toEqual([
    false,
    true,
  ]);
});

it("fills the lent containers with a function's parameters, and refuses to work without them", () => {
  const project = new vn.Project();
  const eventsFunctionsExtension = project.insertNewEventsFunctionsExtension('Tools', 0);
  const eventsFunction = eventsFunctionsExtension.getEventsFunctions().insertNewEventsFunction('Hit', 0);
  eventsFunction.getParameters().insertNewParameter('Target', 0).setType('objectList');
  const scope = { project, eventsFunctionsExtension, eventsFunction };
  const containers = new ExtensionScopeContainers();
  containers.makeAccessor(scope);
  expect(containers.parameterObjects.hasObjectNamed('Target')).toBe(true);
  expect(() => new ProjectScopedContainersAccessor(scope)).toThrow(
    'Extension scope used without any ObjectsContainer',
  );
});
