/*
 * These tests read the simplified project through `read_game_project_json`, with paths that work
 * and paths that don't. Two parts are tested directly: `queryJsonByPath` for its shrinking of
 * large results, and the summary of extensions for which private behaviors it shows.
 */
import { declareExtensions } from '@core/testing/declareExtensions';
import { buildRichProject } from '@core/testing/richProject';
import { expect, it } from 'vitest';
import { getProjectSpecificExtensionsSummary } from '../projectSummary/projectExtensionsSummary';
import { queryJsonByPath } from '../projectSummary/queryJsonByPath';
import { callTool } from '../testing/callTool';
import { makeStageProject } from '../testing/writeEvents';

const project = makeStageProject();
const objects = 'scenes[0].objects';

// The scene has four objects, with Hero first: skipping one and taking two leaves one, at offset
// 3. The filter ignores case, as "O" finds Hero, Coin and Rock.
it.each([
  [
    { path: `${objects}[*].objectName`, offset: 1, limit: 2 },
    ['Coin', 'Rock', '... and 1 more items (continue with offset=3)'],
  ],
  [{ path: objects, filter: { property: 'objectName', contains: 'O' }, countOnly: true }, { count: 3 }],
  [{ path: `${objects}[0]["animationNames"]` }, 'Idle, Walk'],
  [{ path: 'scenes[0].objectGroups[0].variables' }, [{ variableName: 'Value', type: 'Number', value: '0' }]],
  [
    { path: 'scenes[0].sceneVariables[3]', maxDepth: 1 },
    { variableName: 'List', type: 'Array', variableChildren: '[3 items]' },
  ],
  [
    { path: 'scenes[0].instancesOnSceneDescription' },
    expect.stringMatching(/base layer:\n {2}- 1 Hero\n {2}- 3 Coin.*"Sky":\n {2}- Nothing/s),
  ],
])('reads %j', async (args, result) => {
  expect((await callTool(project, 'read_game_project_json', args)).result).toEqual(result);
});

// Every JavaScript object inherits `constructor`, so this case makes sure that only the project's
// own keys can be read.
it.each([
  ['constructor', 'Key "constructor" not found. Available keys: properties, resources'],
  [
    `${objects}[1].animationNames`,
    `${objects}[1] is the item with objectName "Coin". The items of ${objects} are: [0] "Hero"`,
  ],
  ['scenes[-1]', 'Index -1 is out of bounds (array has 1 items).'],
  ['scenes[Level]', 'is not an index'],
])('helps with the wrong path %s', async (path, message) => {
  expect((await callTool(project, 'read_game_project_json', { path })).message).toContain(message);
});

it('shrinks a large result, and counts what it left out', () => {
  // These are 10000 characters, far over 150 tokens even after each string is cut to 40, so the
  // list has to be shortened as well.
  const items = Array.from({ length: 100 }, () => 'x'.repeat(100));
  const outcome = queryJsonByPath(items, { path: '', maxTokens: 150, maxStringLength: 40 });
  expect(outcome).toMatchObject({
    truncationWarning: expect.stringContaining('100 string(s) truncated to 40'),
  });
  // Five items are kept, and the entry after them, at index 5, stands for the other 95. The
  // warning still counts all 100 strings.
  expect(outcome.success && outcome.result).toHaveProperty([5], expect.stringContaining('and 95 more items'));
});

it('summarizes extensions, and shows private behaviors only to their own extension', async () => {
  const rich = buildRichProject();
  const extension = rich.extensions[0]!;
  const behavior = extension.behaviors.getAt(0);
  behavior.setPrivate(true);
  // The order matters: the behavior is made private and its functions get their parameters before
  // the extension is declared, so that the declaration includes both.
  vn.WholeProjectRefactorer.ensureBehaviorEventsFunctionsProperParameters(extension, behavior);
  declareExtensions(rich);
  const path = 'extensions[0].customBehaviors[0].functions[0].parameters[1]';
  expect((await callTool(rich, 'read_game_project_json', { path })).result).toMatchObject({
    type: 'behavior',
    isImplicit: true,
  });

  const authoringScope = { extensionName: extension.name, customBehaviorName: null, customObjectName: null };
  // The same summary is made twice, without an authoring scope and from within the extension.
  const [outside, inside] = [{}, { authoringScope }].map((options) =>
    Object.keys(getProjectSpecificExtensionsSummary(rich, options).extensionSummaries[0]!.behaviors),
  );
  // The private behavior comes first for its own extension, and the rest is the same list as
  // outside.
  expect(inside).toEqual([`${extension.name}::${behavior.name}`, ...outside!]);
});
