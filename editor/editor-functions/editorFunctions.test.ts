/*
 * Checks the rules that editor tools share, by calling them by name on small projects and
 * comparing the answers. Several cases serialize the project before and after, so that even a
 * small side effect of a refused or stopped call shows up. Others follow a list of calls through
 * the dispatcher and the runner, which treat a failure differently: the first goes on, the second
 * stops. The last case drives the batcher that declares edited extensions again, where the order
 * of edits, subscription and flush matters.
 */
import { buildRichProject } from '@core/testing/richProject';
import { subscribeToEdits } from '@editor/project/edits/edit';
import { serializeToJSON } from '@editor/project/serialization/serialization';
import { expect, it, onTestFinished, vi } from 'vitest';
import { dispatchEditorFunctionCalls } from './dispatchEditorFunctionCalls';
import { editorFunctions } from './editorFunctions';
import { createEditorChangesBatcher, editAsTool } from './model/editorChanges';
import { listEditorFunctions, runEditorFunctionCalls } from './runEditorFunctionCalls';
import { callTool, makeToolEnvironment, makeToolProject, levelScope as scope } from './testing/callTool';
import { makeTestHost } from './testing/makeTestHost';

// The malformed `{` in the first two rows shows that the state of the project is checked before
// the arguments are parsed. `null` is valid JSON but no set of arguments, and `constructor` exists
// on every plain object without being a tool.
it.each([
  [false, null, '{', 'No project opened.'],
  [true, 'initialize_project', '{', 'A project is already open'],
  [true, 'run_script', '{', 'Invalid arguments (not a valid JSON string).'],
  [true, null, '{}', 'Missing or invalid function name.'],
  [true, 'run_script', 'null', 'Invalid arguments for function: run_script.'],
  [true, 'constructor', '{}', 'Unknown function: constructor.'],
  [false, 'initialize_project', '{}', 'Missing or invalid required string argument: project_name'],
])('with a project: %s, refuses %s(%s) and goes on', async (hasProject, name, json, message) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const project = hasProject ? makeToolProject() : null;
  // The same bad call twice: a second result proves that the first failure didn't end the run.
  const functionCalls = ['1', '2'].map((call_id) => ({ call_id, name, arguments: json }));
  const { results } = await dispatchEditorFunctionCalls({
    ...makeToolEnvironment(null),
    project,
    functionCalls,
  });
  const output = { message: expect.stringContaining(message) };
  expect(results).toEqual(
    ['1', '2'].map((call_id) => ({ status: 'finished', call_id, success: false, output })),
  );
});

it.each(listEditorFunctions())('$name refuses mistyped arguments and changes nothing', async ({ name }) => {
  const project = buildRichProject();
  const before = serializeToJSON(project);
  // One declared argument at a time gets a nested array, next to a key that no tool knows. The
  // refusal has to name that key, so a tool that silently ignores unknown arguments fails here.
  // The project is compared once, after all these calls.
  for (const argument of Object.keys(editorFunctions[name]!.inputSchema.properties ?? {}))
    expect(await callTool(project, name, { [argument]: [[]], misspelled: 1 })).toMatchObject({
      success: false,
      message: expect.stringContaining('misspelled'),
    });
  expect(serializeToJSON(project)).toBe(before);
});

// Each row gives arguments that are complete enough for the tool to start its work, so that the
// abort is what ends it and not a refusal.
it.each<[name: string, args: object]>([
  ['put_2d_instances', { object_name: 'Wall', layer_name: '', brush_kind: 'point', brush_position: '0,0' }],
  ['put_2d_instances', { object_name: 'Wall', layer_name: '', brush_kind: 'erase' }],
  [
    'change_object_properties_effects',
    { object_name: 'Wall', raw_json: '{"content":{"texture":"","width":5,"height":5}}' },
  ],
  ['add_behavior', { object_name: 'Wall', behavior_type: 'DraggableBehavior::Draggable' }],
  ['create_or_replace_object', { object_name: 'Door', object_type: 'TiledSpriteObject::TiledSprite' }],
])('%s changes nothing once the AI is stopped while the tool waits: %j', async (name, args) => {
  const project = makeToolProject();
  const level = project.getLayout('Level');
  level.objects.insertNewObject(project, 'TiledSpriteObject::TiledSprite', 'Wall', 0);
  // With an object and an instance of it in the level, painting, erasing and replacing have
  // something to act on. The snapshot comes after this setup, so the setup itself doesn't count as
  // a change.
  level.getInitialInstances().insertNewInitialInstance().setObjectName('Wall');
  const before = serializeToJSON(project);
  const stop = new AbortController();
  const call = callTool(project, name, { scope, ...args }, { signal: stop.signal });
  // The call isn't awaited yet, so the abort comes before anything the tool awaits can resume. A
  // tool that edits after waiting without looking at the signal again would change the JSON
  // compared below.
  stop.abort();
  await expect(call).rejects.toThrow('aborted');
  expect(serializeToJSON(project)).toBe(before);
});

it('initializes a project at the second try, and reports the template that was really used', async () => {
  const { editorCallbacks } = makeToolEnvironment(null);
  // The first attempt fails and the second succeeds within a single tool call, so the retry
  // belongs to the tool and not to the agent.
  editorCallbacks.onCreateProject
    .mockRejectedValueOnce(new Error('Offline'))
    .mockResolvedValue({ exampleSlug: null, createdProject: makeToolProject() });
  const args = {
    project_name: 'Game',
    template_slug: 'None',
    project_file_url: 'x',
    also_read_existing_events: true,
  };
  expect(await callTool(null, 'initialize_project', args, { editorCallbacks })).toMatchObject({
    message: 'Initialized empty project (1 scene).',
    eventsAsTextByScene: { Level: expect.any(String) },
  });
  // The `None` template and the file address `x` must both reach the callback as null.
  expect(editorCallbacks.onCreateProject).toHaveBeenLastCalledWith({
    name: 'Game',
    exampleSlug: null,
    projectFileUrl: null,
  });
});

it('stops a run of calls at the first failure', async () => {
  const host = makeTestHost();
  host.project?.getTests().insertNewTest('A', 0);
  const deletion = {
    name: 'change_gameplay_tests',
    arguments: { scope: { type: 'project' }, changes: [{ test_name: 'A', delete_this_test: true }] },
  };
  // The first deletion succeeds, `run_tests` is refused, and the second deletion must come back in
  // `notRunCalls`. `didModifyProject` stays true because the change made before the failure is
  // kept.
  const calls = [deletion, { name: 'run_tests', arguments: {} }, deletion];
  expect(await runEditorFunctionCalls(host, calls, { runScriptReadOnly: false })).toMatchObject({
    success: false,
    didModifyProject: true,
    results: [
      { success: true },
      { output: { message: expect.stringContaining('is handled by the Kelvaro AI') } },
    ],
    notRunCalls: [deletion],
  });
});

it('declares edited extensions once for a batch, and all if others may depend on the change', async () => {
  const project = makeToolProject();
  project.insertNewEventsFunctionsExtension('A', 0);
  const [reloadAll, reloadOne, listener] = [vi.fn(), vi.fn(), vi.fn()];
  const batcher = createEditorChangesBatcher({
    project,
    eventsFunctionsExtensionsState: {
      reloadProjectEventsFunctionsExtensions: reloadAll,
      reloadProjectEventsFunctionsExtensionMetadata: reloadOne,
    },
  });
  const getCounts = () => [reloadOne.mock.calls.length, reloadAll.mock.calls.length];
  // `A` is edited twice and `Gone` was never inserted in the project. One metadata reload in total
  // shows that names are merged across edits and that a missing extension is passed over.
  for (const extensionNames of [['A'], ['A', 'Gone']])
    editAsTool({ kind: 'extensions', place: { project }, extensionNames });
  await batcher.ensureExtensionsUpToDate();
  // Nothing is pending by now, so this second call must not reload again.
  await batcher.ensureExtensionsUpToDate();
  expect(getCounts()).toEqual([1, 0]);

  // A deletion may affect other extensions, so it takes the full reload: the counts go from [1, 0]
  // to [1, 1].
  editAsTool({ kind: 'extensions', place: { project }, extensionNames: ['A'], deleted: true });
  // Subscribed after the edit, so that the listener hears just what the flush announces. The array
  // match also checks that this is exactly one edit.
  onTestFinished(subscribeToEdits(listener));
  await batcher.flush();
  expect(getCounts()).toEqual([1, 1]);
  // Open editors show what is declared now.
  expect(listener.mock.calls).toMatchObject([[{ target: { kind: 'extensions', deleted: true } }]]);
});
