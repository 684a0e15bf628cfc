// @vitest-environment happy-dom
import type { Project } from '@core/library';
import { addActions } from '@core/testing/actions';
import { buildProjectWithUses } from '@core/testing/richUses';
import { callTool } from '@editor/editor-functions/testing/callTool';
import type { MakeEventsFunctionCodeWriter } from '@editor/extensions/EventsFunctionCodeWriter';
import { EventsFunctionsExtensionsContext } from '@editor/extensions/EventsFunctionsExtensionsContext';
import { loadProjectEventsFunctionsExtensions } from '@editor/extensions/EventsFunctionsExtensionsLoader';
import { EventsFunctionsExtensionsProvider } from '@editor/extensions/EventsFunctionsExtensionsProvider';
import { renameEntity } from '@editor/extensions/edits/entityEdits';
import { edit, openHistory, redoEdit, undoEdit } from '@editor/project/edits/edit';
import { renameItem } from '@editor/project/items/itemEdits';
import { setLayerName } from '@editor/project/layerEdits';
import { editObjectBehaviors, removeObjects, renameObjectOrGroup } from '@editor/project/objects/objectEdits';
import { makeDisposableAccessor } from '@editor/project/scope/ExtensionScopeContainers';
import { renameResource } from '@editor/resources/resourceEdits';
import type { DesktopModules } from '@foundation/desktopBridge';
import { i18n } from '@foundation/i18n';
import { renderHook } from '@testing-library/react';
import { useContext } from 'react';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { type AgentServices, serveAgents } from '../agents/serveAgents';
import { makeProvider, makeTestFrame } from '../project/testing/makeTestFrame';
import { createEventsFunction, renameEventsFunctionsExtension } from '../projectItems/extensionChanges';
import { createExtensionWithBehavior } from '../projectItems/installedExtensions';
import type { Frame } from '../state/Frame';

/**
 * Keeps generated code in a map instead of files. Functions, behaviors and objects all go through
 * the same `write`, so the tests can compare the whole output of the generator by name and
 * content.
 */
const makeWriter =
  (code: Map<string, string>): MakeEventsFunctionCodeWriter =>
  () => {
    const write = async (name: string, content: string) => void code.set(name, content);
    return {
      getIncludeFileFor: (name) => `${name}.js`,
      writeFunctionCode: write,
      writeBehaviorCode: write,
      writeObjectCode: write,
    };
  };

/**
 * The map that the provider under test writes to. It is changed in place, so a test that needs an
 * earlier state has to copy it.
 */
let code: Map<string, string>;
let project: Project;
let frame: Frame;

// Everything that the edits below rename, remove or replace is first put to use in the events of
// the extension Harbor. Only then is the extension loaded, so that the initial code already
// contains these uses and each edit has something to outdate.
beforeEach(async () => {
  for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  project = buildProjectWithUses();
  const harbor = project.getEventsFunctionsExtension('Harbor');
  harbor.setOrigin('', '');
  // Menu, Storm, board-1 and image are names that edits below change. As they stand in the events
  // of a function, the code of the extension has to follow, although the edits are made elsewhere
  // in the project.
  addActions(harbor.getEventsFunctions().getEventsFunction('SoundHorn').getEvents(), [
    'Scene |"Menu"|yes',
    'CreateObjectsFromExternalLayout |"Storm"|0|0|0',
    'Harbor::Signal ||"Sky"|"Swell"|"board-1"|"Menu"|image|',
  ]);
  const { boat } = getPlaces();
  // The edits turn Deck into Bridge, add Hull to the group Cloths and take Floating from Sail.
  boat.eventsBasedObjectVariant.getLayers().insertNewLayer('Deck', 1);
  boat.eventsBasedObjectVariant.getObjects().getObjectGroups().insertNew('Cloths', 0).addObject('Sail');
  boat.eventsBasedObjectVariant
    .getObjects()
    .getObject('Sail')
    .addNewBehavior(project, 'Harbor::Floating', 'Floating');
  // Uses the layer, the group and the behavior from above, so that changes to them reach the code
  // of Load.
  addActions(boat.eventsBasedObject.getEventsFunctions().getEventsFunction('Load').getEvents(), [
    'ShowLayer |"Deck"',
    'Hide Cloths',
    'Harbor::Floating::SetSpeed Sail|Floating|1|2|=|5|',
  ]);
  // Links to the external events Weather, so that the code of this function depends on events
  // outside the extension.
  const link = harbor.getEventsFunctions().getEventsFunction('WaterDepth').getEvents();
  link.load([{ type: 'BuiltinCommonInstructions::Link', target: 'Weather' }]);

  code = new Map();
  const makeEventsFunctionCodeWriter = makeWriter(code);
  // Rendered only to get hold of the context's value, with the writer that fills `code`.
  const { result } = renderHook(() => useContext(EventsFunctionsExtensionsContext), {
    wrapper: ({ children }) => (
      <EventsFunctionsExtensionsProvider
        i18n={i18n}
        makeEventsFunctionCodeWriter={makeEventsFunctionCodeWriter}
        eventsFunctionsExtensionWriter={null}
        eventsFunctionsExtensionOpener={null}
      >
        {children}
      </EventsFunctionsExtensionsProvider>
    ),
  });
  frame = makeTestFrame([makeProvider('Disk', {})]).frame;
  // The frame now uses the same extensions service that writes to `code`, so marking code as
  // outdated through the frame affects what the tests compare.
  Object.assign(frame.getServices(), { extensions: result.current });
  // followProjectEdits ignores edits of a project that isn't the frame's current one, so this has
  // to come before the edits.
  frame.store.update({ currentProject: project });
  await result.current.loadProjectEventsFunctionsExtensions(project);
});

/**
 * Looks up everything by name at each call, so nothing is kept from the project of an earlier
 * test. It works only as long as Harbor, Boat, Floating and Shore still have these names.
 */
function getPlaces() {
  const harbor = project.getEventsFunctionsExtension('Harbor');
  const scope = { project, eventsFunctionsExtension: harbor };
  const eventsBasedObject = harbor.getEventsBasedObjects().get('Boat');
  const eventsBasedObjectVariant = eventsBasedObject.getDefaultVariant();
  return {
    scope,
    shore: { project, layout: project.getLayout('Shore') },
    boat: {
      ...{ ...scope, eventsBasedObject, eventsBasedObjectVariant },
      globalObjectsContainer: null,
      objectsContainer: eventsBasedObjectVariant.getObjects(),
    },
    floating: { ...scope, eventsBasedBehavior: harbor.getEventsBasedBehaviors().get('Floating') },
  };
}
const getChild = (name: string) => getPlaces().boat.objectsContainer.getObject(name);

/** What a game that starts now would get, compared with the code of a project that has just been opened. */
async function expectLatestCode(): Promise<void> {
  // Updates the code as needed, then generates all of it anew into a second map. If an edit wasn't
  // noticed as outdating the code, the first map still has the old text and the two differ.
  await frame.getServices().extensions.updateCode();
  const fresh = new Map<string, string>();
  await loadProjectEventsFunctionsExtensions(project, makeWriter(fresh)({ onWriteFile() {} }));
  // Compares only the names that fresh code has. Code left under a former name, as after Harbor
  // became Port, doesn't matter, but a name that is missing from `code` fails.
  expect(Object.fromEntries([...fresh.keys()].map((name) => [name, code.get(name)]))).toEqual(
    Object.fromEntries(fresh),
  );
}

const inBoat = {
  scope: {
    type: 'custom_object_variant',
    extension_name: 'Harbor',
    custom_object_name: 'Boat',
    variant_name: '',
  },
};
const inHarbor = { scope: { type: 'extension', extension_name: 'Harbor' }, function_name: 'SoundHorn' };
/**
 * Returns a function, so that the tool runs during the test, when beforeEach has set `project`.
 * The tool's own message is shown if it reports a failure.
 */
const tool = (name: string, args: object) => async () => {
  const { success, message } = await callTool(project, name, args);
  expect(success, message).toBe(true);
};

/**
 * Each key completes a test title, and each function has to leave the project in a state that
 * needs other code than before. They look up their objects when they run, because the project is
 * built anew for each test.
 */
const edits: Record<string, () => unknown> = {
  // By users
  'a scene gets another name': () => renameItem(project, { kind: 'scene', name: 'Menu' }, 'Title'),
  'an external layout gets another name': () =>
    renameItem(project, { kind: 'external-layout', name: 'Storm' }, 'Calm'),
  'a resource gets another name': () =>
    renameResource(project, project.getResourcesManager().getResource('image'), 'picture'),
  'the leaderboards are replaced': () => {
    const ids = new vn.MapStringString();
    ids.set('board-1', 'board-2');
    const replace = () => vn.WholeProjectRefactorer.renameLeaderboards(project, ids);
    // The target is the properties of the project, yet the replacement reaches into events, such
    // as the action with board-1. The layer edit below passes `refactors` as well.
    edit({ kind: 'properties', place: { project } }, replace, { refactors: true });
  },
  'events that a function links to change': () => {
    const { events } = project.getExternalEvents('Weather');
    const target = {
      kind: 'events',
      place: { project, externalEvents: project.getExternalEvents('Weather') },
      events,
    } as const;
    // The function WaterDepth isn't touched itself; its code changes through its link to these
    // events.
    edit(target, () => addActions(events, ['Quit ']));
  },
  'a child gets another name': () => {
    const { boat } = getPlaces();
    renameObjectOrGroup(boat, makeDisposableAccessor(boat).accessor, getChild('Hull'), 'Body');
  },
  'a child is deleted': () => {
    const { boat } = getPlaces();
    edit({ kind: 'objects', place: boat }, () => removeObjects(boat, [getChild('Hull')]));
  },
  'a child loses a behavior': () => {
    const target = { kind: 'objects', place: getPlaces().boat, object: getChild('Sail') } as const;
    editObjectBehaviors(target, () => getChild('Sail').removeBehavior('Floating'));
  },
  'a group gets another child': () => {
    const { boat } = getPlaces();
    // Cloths goes from Sail alone to Sail and Hull, so the action that hides the group covers one
    // more child while the events of Load stay the same.
    edit({ kind: 'objectGroups', place: boat }, () =>
      boat.objectsContainer.getObjectGroups().get('Cloths').addObject('Hull'),
    );
  },
  'a layer gets another name': () => {
    const { boat } = getPlaces();
    const deck = boat.eventsBasedObjectVariant.getLayers().getLayer('Deck');
    edit({ kind: 'layers', place: boat }, () => setLayerName(boat, deck, 'Bridge'), { refactors: true });
  },
  'a behavior gets another name': () => renameEntity(getPlaces().floating, 'Swimming'),
  'the extension gets another name': () => renameEventsFunctionsExtension(frame, 'Harbor', 'Port'),
  'events become a function': () => {
    const extracted = new vn.EventsFunction();
    extracted.setName('Extracted');
    createEventsFunction(frame, 'Harbor', extracted, 'scene-events-editor');
  },
  'a behavior is created for an object': () =>
    createExtensionWithBehavior(frame, project, project.getLayout('Shore').getObjects().getObject('Gull')),
  // By tools
  'a tool renames a child': tool('change_object_properties_effects', {
    ...inBoat,
    object_name: 'Hull',
    changed_properties: [{ property_name: 'name', new_value: 'Body' }],
  }),
  'a tool deletes a child': tool('change_object_properties_effects', {
    ...inBoat,
    object_name: 'Hull',
    delete_this_object: true,
  }),
  'a tool removes the behavior of a child': tool('remove_behavior', {
    ...inBoat,
    object_name: 'Sail',
    behavior_name: 'Floating',
  }),
  'a tool renames a layer': tool('change_scene_properties_layers_effects_groups', {
    ...inBoat,
    changed_layers: [{ layer_name: 'Deck', new_layer_name: 'Bridge' }],
  }),
  'a tool changes a group': tool('change_scene_properties_layers_effects_groups', {
    ...inBoat,
    changed_groups: [{ group_name: 'Cloths', objects_to_add: ['Hull'] }],
  }),
  'a tool renames a function': tool('change_custom_function', { ...inHarbor, new_name: 'Toot' }),
  'a tool adds events to a function': tool('generate_events', {
    ...inHarbor,
    extension_names_list: '',
    event_batches: [{ event_script: 'always:\n  Quit()' }],
  }),
  // By undo and redo
  'an edit of a function is undone and done again': async () => {
    // The code is brought up to date after the edit and again after the undo, so that each next
    // step has to outdate it anew. The shared check at the end of the test covers the redo.
    const target = editHorn();
    await expectLatestCode();
    undoEdit(target);
    await expectLatestCode();
    redoEdit(target);
  },
  'a dialog with a draft is canceled': async () => {
    const { boat } = getPlaces();
    const target = { kind: 'objectGroups', place: boat } as const;
    const groups = boat.objectsContainer.getObjectGroups();
    // The code is updated while this draft is in the project, as when a game starts with the
    // dialog open. The next change must then outdate the code again, although it is a draft as
    // well.
    edit(target, () => groups.get('Cloths').addObject('Hull'), { inProgress: true });
    await expectLatestCode();
    edit(target, () => groups.get('Cloths').removeObject('Sail'), { inProgress: true });
  },
  'an edit is made while code is written': async () => {
    const { extensions } = frame.getServices();
    extensions.markCodeAsOutdated(project);
    // Not awaited yet: the rename has to happen while this update is under way. The mark before it
    // makes sure that there is something to update.
    const update = extensions.updateCode();
    // Lets the update get past its first step before the scene is renamed. The check after this
    // edit then shows whether the rename still counts once the running update has ended.
    await Promise.resolve();
    renameItem(project, { kind: 'scene', name: 'Menu' }, 'Title');
    await update;
  },
};

/**
 * Adds an action to SoundHorn and returns the target, with which the edit can be undone. Must be
 * called within a running test, because it registers a cleanup for that test.
 */
function editHorn() {
  const { scope } = getPlaces();
  const eventsFunction = scope.eventsFunctionsExtension.getEventsFunctions().getEventsFunction('SoundHorn');
  const events = eventsFunction.getEvents();
  const target = { kind: 'events', place: { ...scope, eventsFunction }, events } as const;
  // Opened before the edit, so that the history includes it. The function that this returns runs
  // when the test has finished.
  onTestFinished(openHistory(target, 10));
  edit(target, () => addActions(events, ['Quit ']));
  return target;
}

it.each(Object.entries(edits))(
  'A game that starts has the code of the project after %s',
  async (_what, change) => {
    // A copy, since the writer changes `code` in place.
    const before = new Map(code);
    await change();
    await expectLatestCode();
    // Shows that the edit mattered. One that leaves the code as it was would pass the comparison
    // above without proving anything.
    expect(code).not.toEqual(before);
  },
);

it('A game that the command line exports from the open editor has the latest code, too', async () => {
  let exported: typeof code | undefined;
  // Takes the place of the real export and copies the code once ensureLoadSucceeded has resolved,
  // which is when an export would begin to read it.
  frame.getServices().variant.onExportHtml5External = async ({ ensureLoadSucceeded }) => {
    await ensureLoadSucceeded();
    exported = new Map(code);
    return { outputDir: 'build' };
  };
  // The same identifier as in the command below, so that the command is meant for the project that
  // is open here.
  frame.store.update({ currentFileMetadata: { fileIdentifier: 'game.json' } });
  const desktop = { fs: { promises: { findMissing: async () => [] } } } as unknown as DesktopModules;
  // Outdates the code right before the command, with no update in between.
  editHorn();
  await serveAgents(frame, desktop, {} as AgentServices).runHandedOffCommand({
    commandName: 'EXPORT_HTML5_EXTERNAL',
    fileIdentifier: 'game.json',
    commandOptions: {},
  });
  // Brings `code` up to date on its own. Had the export started with old code, its copy would lack
  // the added Quit action and differ from the map now.
  await expectLatestCode();
  expect(exported).toEqual(code);
});
