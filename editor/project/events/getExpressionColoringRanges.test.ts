/*
 * Colours one expression in a small real project and checks the class given to some of its parts.
 * The scene needs the object `Player` and the variable `Speed` before the call, because the names
 * in the expression are resolved through the containers made from that project and scene.
 */
import { createCoreLibrary } from '@core/initialize';
import { expect, it } from 'vitest';
import { getExpressionColoringRanges } from './getExpressionColoringRanges';

it('colours an expression by what its parts are', () => {
  globalThis.vn = createCoreLibrary();
  vn.initializePlatforms();
  const project = vn.ProjectHelper.createNewVNRTProject();
  const layout = project.insertNewLayout('Scene', 0);
  layout.getObjects().insertNewObject(project, 'Sprite', 'Player', 0);
  layout.getVariables().insertNew('Speed', 0);
  const text = '10 + Player.X() * Speed';
  const ranges = getExpressionColoringRanges({
    text,
    platform: vn.JsPlatform.get(),
    projectScopedContainers: vn.ProjectScopedContainers.makeNewProjectScopedContainersForProjectAndLayout(
      project,
      layout,
    ),
    rootType: 'number',
    rootNode: new vn.ExpressionParser2().parseExpression(text).get(),
  });
  const colours = ranges.map(({ startIndex, endIndex, props }) => [
    text.slice(startIndex, endIndex),
    props.className?.replace('instruction-parameter ', ''),
  ]);
  // Joining the parts gives back the text only if the ranges leave no gap, don't overlap and come
  // in order, spaces included.
  expect(colours.map(([part]) => part).join('')).toBe(text);
  expect(colours).toContainEqual(['10', 'number']);
  expect(colours).toContainEqual(['Player', 'objectInExpression']);
  expect(colours).toContainEqual(['Speed', 'variable']);
});
