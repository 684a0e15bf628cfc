/*
 * Measures how long it takes to parse, validate and complete expressions in a large project. The
 * project is built once, when the module loads, and all benchmarks share it. The first group uses
 * a long expression with many different names, the second a short one that repeats a group of all
 * objects.
 */
import { bench, describe } from 'vitest';
import { ProjectHelper } from '../project/ProjectHelper';
import { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import { JsPlatform } from '../vocabulary/JsPlatform';
import { ExpressionCompletionFinder } from './ExpressionCompletionFinder';
import { ExpressionParser2 } from './ExpressionParser2';
import { ExpressionValidator } from './ExpressionValidator';

ProjectHelper.initializePlatforms();
const project = ProjectHelper.createNewVNRTProject();
const layout = project.insertNewLayout('Level', 0);
for (let index = 0; index < 2000; index++) {
  const object = layout.objects.insertNewObject(project, 'Sprite', `Object${index}`, index);
  object.variables.insertNew('Health', 0);
}
for (let index = 0; index < 5000; index++) layout.variables.insertNew(`Variable${index}`, index);

/** Names from the end of the lists, which are the slowest to find. */
let text = '';
// A round adds 52 characters, so the loop stops after ten rounds with 520.
for (let index = 0; text.length < 490; index++)
  text += `Object${1999 - index}.X() * Variable${4999 - index} + Object${1500 - index}.Health + `;
// The cut at 490 falls into the tenth round and leaves `Object1990.X() * Varia`. With the
// unfinished `Obj` the text has 496 characters, and completion has something to complete.
text = `${text.slice(0, 490)} + Obj`;

describe('an expression of 500 characters, with 2,000 objects and 5,000 variables', () => {
  const read = () => new ExpressionParser2().parseExpression(text).get();
  const platform = JsPlatform.get();
  const makeContainers = () =>
    ProjectScopedContainers.makeNewProjectScopedContainersForProjectAndLayout(project, layout);
  bench('parse', () => {
    read();
  });
  // The containers are made anew in each run, so their creation and any lookups they prepare count
  // towards the time.
  bench('validate', () => {
    read().visit(new ExpressionValidator(platform, makeContainers(), 'number'));
  });
  // Validation and completion share one set of containers here, so what the first has looked up
  // can serve the second.
  bench('parse, validate and complete', () => {
    const root = read();
    const containers = makeContainers();
    root.visit(new ExpressionValidator(platform, containers, 'number'));
    ExpressionCompletionFinder.getCompletionDescriptionsFor(
      platform,
      containers,
      'number',
      '',
      '',
      root,
      text.length - 1,
    );
  });
});

// The callback runs while benchmarks are collected, before the first of them is measured, so the
// group exists during the ones above too.
describe('an expression that names a group of 2,000 objects 30 times', () => {
  const group = layout.objects.getObjectGroups().insertNew('All', 0);
  group.objectNames = layout.objects.objects.map(({ name }) => name);
  // Fifteen terms with two mentions each make 30. Parsing happens outside the benchmark and isn't
  // measured.
  const root = new ExpressionParser2()
    .parseExpression(Array(15).fill('All.X() * All.Health').join(' + '))
    .get();
  bench('validate', () => {
    const containers = ProjectScopedContainers.makeNewProjectScopedContainersForProjectAndLayout(
      project,
      layout,
    );
    root.visit(new ExpressionValidator(JsPlatform.get(), containers, 'number'));
  });
});
