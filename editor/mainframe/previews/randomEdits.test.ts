// @vitest-environment happy-dom
/** The danger of reusing what former previews have made is a game with old code or old data. */
import type { EventsList, Layout, PreparedGame, Project, VariablesContainer, vnObject } from '@core/library';
import { addActions } from '@core/testing/actions';
import { buildProjectWithUses } from '@core/testing/richUses';
import { makeWebFiles } from '@core/testing/webFiles';
import { callTool, extensionsState } from '@editor/editor-functions/testing/callTool';
import {
  type ExtensionScope,
  editExtension,
  type FunctionScope,
  getFunctionsContainer,
} from '@editor/extensions/edits/ExtensionScope';
import { renameEntity } from '@editor/extensions/edits/entityEdits';
import { renameFunction } from '@editor/extensions/edits/functionEdits';
import { addParameter, changeParameterType } from '@editor/extensions/edits/parameters';
import { addProperty, getPropertyLists, renameProperty } from '@editor/extensions/edits/properties';
import { prepareGame } from '@editor/preview/prepareGame';
import { type EditTarget, getUndoableContainer, type UndoableTarget } from '@editor/project/edits/EditTarget';
import { edit, openHistory, redoEdit, undoEdit } from '@editor/project/edits/edit';
import {
  type CancelableEditor,
  useSerializableObjectCancelableEditor,
} from '@editor/project/edits/useCancelableEditor';
import { duplicateItem, removeItems, renameItem } from '@editor/project/items/itemEdits';
import { projectItemKinds } from '@editor/project/items/projectItemKinds';
import { insertLayer, removeLayer, setLayerName } from '@editor/project/layerEdits';
import { editObjectBehaviors, removeObjects, renameObjectOrGroup } from '@editor/project/objects/objectEdits';
import { makeDisposableAccessor } from '@editor/project/scope/ExtensionScopeContainers';
import { serializeChanges } from '@editor/project/serialization/serializeChanges';
import { editResources, renameResource } from '@editor/resources/resourceEdits';
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';

/** To search for new faults: `KELVARO_WALKS=100-199`. */
const [first = 1, last = first] = (process.env['KELVARO_WALKS'] ?? '1-4').split('-').map(Number);
/**
 * A range such as 100-199 gives 100 seeds, and the default 1-4 gives 1, 2, 3 and 4. A single
 * number, such as 100, runs only that walk, because the end falls back to the start.
 */
const seeds = Array.from({ length: last - first + 1 }, (_, index) => first + index);
/**
 * Each of these rounds makes one to three edits, so a walk has 60 to 180 of them.
 */
const stepsCount = 60;

/**
 * Names here can stop matching as the walk renames and deletes things, so code for missing objects
 * is exported too. Extra1 and Extra2 are the first names that `makeName` gives out, so this action
 * may refer to whatever gets them.
 */
const actions = [
  'SetX Gull|=|Gull.X() + Score',
  'Hide Animals',
  'Hide Keeper',
  'SetNumberVariable Score|+|Extra1 + Extra2',
  'SetNumberObjectVariable Gull|Hunger|+|1',
  'PlaySound image|no|60|1',
  'SetWindowTitle |"image"',
  'Harbor::SoundHorn ',
  'Harbor::Floating::SetSpeed Gull|Floating|1|2|=|5|',
  'Wait 1',
];

/**
 * With `prepared`, the export builds on what `prepareGame` returned; without it, the result is the
 * reference to compare with. Both must be called on the same state of the project.
 */
function exportPreview(project: Project, prepared?: PreparedGame) {
  const runtime = 'https://editor.example/VNRT';
  const page = new Map([[`${runtime}/Runtime/index.html`, '<!--SCRIPTS-->']]);
  const { fileSystem, texts } = makeWebFiles(page, /* isPreview */ true);
  new vn.Exporter(fileSystem, runtime, prepared).exportProjectForPreview(
    new vn.PreviewExportOptions(project, '/preview'),
  );
  const { reports } = project.getWholeProjectDiagnosticReport();
  // Each diagnostic is flattened to plain text, so that two reports can be compared by content.
  const problems = reports.map(({ sceneName, diagnostics }) => [
    sceneName,
    diagnostics.map(({ type, actualValue, expectedValue, objectName }) =>
      [type, actualValue, expectedValue, objectName].join(),
    ),
  ]);
  // The diagnostics lie beside the texts of the written files, so one `toEqual` covers both.
  return { ...Object.fromEntries(texts), problems: JSON.stringify(problems) };
}

const updateCode = async () => {};
/**
 * Waits for a full turn of the event loop. Awaiting a resolved promise would only let other
 * promise callbacks run, not timers or I/O.
 */
const letWorkGoOn = () => new Promise((resolve) => setImmediate(resolve));

// The project's images don't exist.
vi.stubGlobal('fetch', async () => new Response(null, { status: 404 }));

/**
 * Plays a user whose choices all come from one seed, so that a failing walk can be repeated. An
 * added, removed or reordered draw changes everything that follows it for the same seed.
 */
class Walk {
  readonly log: string[] = [];
  /**
   * Holds the lists themselves, not the targets, because each step builds a new target object for
   * the same list.
   */
  private readonly opened = new Set<object>();
  /**
   * Everything `travel` can undo. Targets stay here after their scene or object is deleted, so
   * they have to be filtered before use.
   */
  private readonly targets: UndoableTarget[] = [];
  private namesCount = 0;

  constructor(
    private seed: number,
    readonly project: Project,
  ) {}

  /**
   * The state must stay between 1 and 2147483646, as 0 would repeat forever. Seed 1 becomes 16807,
   * and `random(3)` then gives 16807 % 3 = 1. The product stays below 2^53, so it is exact. A
   * count of 0 would give NaN.
   */
  random = (count: number): number => {
    this.seed = (this.seed * 16807) % 2147483647;
    return this.seed % count;
  };
  /**
   * An empty list still uses up one draw and gives undefined.
   */
  pick = <Item>(items: readonly Item[]): Item | undefined => items[this.random(items.length || 1)];
  private makeName = (): string => `Extra${++this.namesCount}`;

  /**
   * Edits a list that can be undone. Its history is opened once, before its first edit, and the
   * target is then offered to `travel`.
   */
  private change<Target extends UndoableTarget>(target: Target, change: () => void): void {
    const list =
      'events' in target ? target.events : 'instances' in target ? target.instances : target.variables;
    if (!this.opened.has(list)) {
      this.opened.add(list);
      this.targets.push(target);
      openHistory(target, 20);
    }
    edit(target as EditTarget, change);
  }

  /**
   * Deletes, disables or enables an event, adds a link, or adds an action. Without any event, the
   * first two cases fall through to the last, so four of five outcomes add an action.
   */
  private changeEvents(place: UndoableTarget['place'], events: EventsList): void {
    this.change({ kind: 'events', place, events }, () => {
      const event = this.pick(events.events);
      const how = this.random(5);
      if (how === 0 && event) events.removeEventAt(events.events.indexOf(event));
      else if (how === 1 && event) event.setDisabled(!event.isDisabled());
      else if (how === 2)
        events.load([
          ...events.save(),
          { type: 'BuiltinCommonInstructions::Link', target: this.pickSheet() },
        ]);
      else addActions(events, [this.pick(actions)!]);
    });
  }
  /**
   * The sheet being edited is among the candidates too, so a scene may get a link to itself.
   */
  private pickSheet = (): string =>
    this.pick([...this.project.layouts, ...this.project.externalEvents])?.getName() ?? '';

  /**
   * A new variable is inserted when the list is empty, whatever was drawn.
   */
  private changeVariables(place: UndoableTarget['place'], variables: VariablesContainer): void {
    this.change({ kind: 'variables', place, variables }, () => {
      const variable = this.pick(variables.variables);
      const how = this.random(3);
      if (variable && how === 0) variable.setString('text');
      else if (variable && how === 1) variables.remove(variable.name);
      else variables.insertNew(this.makeName(), 0).setValue(this.random(100));
    });
  }

  /**
   * The names go to the log, and `step` awaits what a step returns. A step that finds nothing
   * suitable leaves the project as it is. The order of the entries decides which one a seed picks,
   * and undo is listed twice to come up twice as often.
   */
  private readonly steps: Record<string, (scene: Layout) => unknown> = {
    'move or add instances': (layout) => {
      const { project } = this;
      const externalLayout = this.pick(project.externalLayouts);
      const eventsBasedObject = this.pick(project.extensions.flatMap(({ objects }) => objects.entities));
      // The instances of the scene are always in the list, so the pick can't fail even when the
      // project has no external layout and no custom object.
      const [place, instances] = this.pick([
        [{ project, layout }, layout.getInitialInstances()],
        ...(externalLayout
          ? [[{ project, layout, externalLayout }, externalLayout.getInitialInstances()] as const]
          : []),
        ...(eventsBasedObject
          ? [[{ project, eventsBasedObject }, eventsBasedObject.getInitialInstances()] as const]
          : []),
      ] as const)!;
      // With an instance picked, it moves in 6 of 9 cases; a variable, a removal and a new
      // instance get 1 of 9 each. An empty list always gets a new instance.
      this.change({ kind: 'instances', place, instances }, () => {
        const instance = this.pick(instances.instances);
        if (instance && this.random(3) > 0) instance.setX(this.random(1000));
        else if (instance && this.random(3) === 0) instance.getVariables().insertNew(this.makeName(), 0);
        else if (instance && this.random(2) > 0) instances.removeInstance(instance);
        else instances.insertNewInitialInstance().setObjectName('Keeper');
      });
    },
    'change the events of a scene': (layout) =>
      this.changeEvents({ project: this.project, layout }, layout.getEvents()),
    'change external events': () => {
      const { project } = this;
      const externalEvents = this.pick(project.externalEvents);
      if (externalEvents) this.changeEvents({ project, externalEvents }, externalEvents.getEvents());
    },
    'change the events of a function': () => {
      const { project } = this;
      const extension = this.pick(project.extensions)!;
      const eventsFunction = this.pick(extension.eventsFunctions.functions);
      const place = { project, eventsFunctionsExtension: extension, eventsFunction };
      if (eventsFunction) this.changeEvents(place, eventsFunction.getEvents());
      // The reload isn't awaited, so whatever it leaves running overlaps with the next steps and
      // with checks under way.
      extensionsState.reloadProjectEventsFunctionsExtensions(project);
    },
    'change what a function declares': () => {
      const scope = this.pickFunction();
      if (!scope) return;
      const { eventsFunction } = scope;
      // The accessor belongs to this step alone: it has to outlive the edit and is disposed of
      // right after it.
      const { accessor, dispose } = makeDisposableAccessor(scope);
      const parameter = this.pick(eventsFunction.getParameters().parameters);
      // The last case needs a parameter. Without one nothing changes, but the accessor is still
      // disposed of and the extensions are reloaded.
      const how = this.random(5);
      if (how === 0) renameFunction(scope, this.makeName());
      else if (how === 1) editExtension(scope, () => eventsFunction.setAsync(!eventsFunction.isAsync()));
      else if (how === 2)
        editExtension(scope, () => eventsFunction.setFunctionType(this.random(5)), { refactors: true });
      else if (how === 3) addParameter(accessor, { type: this.pick(['number', 'string', 'objectList']) });
      else if (parameter)
        changeParameterType(accessor, parameter, () =>
          parameter.setType(this.pick(['expression', 'string'])!),
        );
      dispose();
      extensionsState.reloadProjectEventsFunctionsExtensions(this.project);
    },
    'change what a behavior or an object declares': () => {
      const scope = this.pickEntity();
      const { accessor, dispose } = makeDisposableAccessor(scope);
      const [list] = getPropertyLists(accessor);
      const property = this.pick(list.properties.properties);
      const object = scope.eventsBasedObject;
      // A rename without a property falls through to the last case, which only does something for
      // an object, not for a behavior.
      const how = this.random(4);
      if (how === 0) renameEntity(scope, this.makeName());
      else if (how === 1) addProperty(list, { name: this.makeName(), type: this.pick(['Number', 'String']) });
      else if (how === 2 && property) renameProperty(list, property, this.makeName());
      else if (object) editExtension(scope, () => object.markAsAnimatable(!object.isAnimatable()));
      dispose();
      extensionsState.reloadProjectEventsFunctionsExtensions(this.project);
    },
    'change the settings of the project, a scene or a resource': (layout) => {
      const { project } = this;
      const how = this.random(3);
      const resource = this.pick(project.resources.resources);
      if (how === 0) edit({ kind: 'properties', place: { project } }, () => project.setName(this.makeName()));
      else if (how === 1)
        edit({ kind: 'properties', place: { project, layout } }, () => layout.setWindowDefaultTitle('Title'));
      else if (resource) editResources(project, () => resource.setFile(`${this.makeName()}.png`), {});
    },
    'open the dialog of an object': (layout) => {
      // At most one dialog is open at a time. It stays open over later steps, which may change or
      // delete its object.
      const object = this.pick([...layout.getObjects().objects, ...this.project.getObjects().objects]);
      if (object && !this.dialog) this.openDialog(layout, object);
    },
    'change global variables': () =>
      this.changeVariables({ project: this.project }, this.project.getVariables()),
    'change variables of a scene': (layout) =>
      this.changeVariables({ project: this.project, layout }, layout.getVariables()),
    'change variables of an object': (layout) => {
      const object = this.pick([...layout.getObjects().objects, ...this.project.getObjects().objects]);
      if (object) this.changeVariables({ project: this.project, layout }, object.getVariables());
    },
    'change variables of an event': (layout) => {
      const event = this.pick(layout.getEvents().events.filter((each) => each.canHaveVariables()));
      if (event) this.changeVariables({ project: this.project, layout }, event.getVariables());
    },
    'rename an object': (layout) => {
      const place = this.getPlace(layout);
      const object = this.pick([...layout.getObjects().objects, ...this.project.getObjects().objects]);
      if (object) renameObjectOrGroup(place, makeDisposableAccessor(place).accessor, object, this.makeName());
    },
    'delete an object': (layout) => {
      const place = this.getPlace(layout);
      const object = this.pick(layout.getObjects().objects);
      // Only one of three attempts deletes, so that objects remain for the other steps.
      if (object && this.random(3) === 0)
        edit({ kind: 'objects', place }, () => removeObjects(place, [object]), { refactors: true });
    },
    'add an object': (layout) => {
      const { project } = this;
      const isGlobal = this.random(2) === 0;
      const objects = isGlobal ? project.getObjects() : layout.getObjects();
      // Gull and Keeper are preferred when the chosen container lacks them. After Gull was renamed
      // to Extra5, for example, a new Sprite may take the name Gull, and actions that still use
      // this name find another object. The other container isn't looked at, so a global Gull can
      // exist beside one of the scene.
      edit(
        { kind: 'objects', place: isGlobal ? { project } : { project, layout }, isNewTypeUsed: true },
        () =>
          objects.insertNewObject(
            project,
            'Sprite',
            this.pick(['Gull', 'Keeper'].filter((name) => !objects.hasObjectNamed(name))) ?? this.makeName(),
            0,
          ),
      );
    },
    'take a behavior away': (layout) => {
      const object = this.pick(layout.getObjects().objects);
      const behavior = this.pick(object?.behaviors.filter((each) => !each.isDefaultBehavior()) ?? []);
      if (!object || !behavior) return;
      const target = { kind: 'objects', place: { project: this.project, layout }, object } as const;
      editObjectBehaviors(target, () => object.removeBehavior(behavior.getName()));
    },
    'change a group': (layout) => {
      const { project } = this;
      const isGlobal = this.random(2) === 0;
      const groups = (isGlobal ? project : layout).getObjects().getObjectGroups();
      edit({ kind: 'objectGroups', place: isGlobal ? { project } : { project, layout } }, () => {
        // Without a group, one is made with the name that the action `Hide Animals` uses. Members
        // come from the scene even when the group is global.
        const group = this.pick(groups.groups) ?? groups.insertNew('Animals', 0);
        group.addObject(this.pick(layout.getObjects().objects)?.getName() ?? 'Keeper');
      });
    },
    'add, rename or delete a layer': (layout) => {
      const { project } = this;
      const place = {
        project,
        layout,
        layersContainer: layout.getLayers(),
        initialInstances: layout.getInitialInstances(),
      };
      const layer = this.pick(layout.getLayers().layers.filter((each) => each.getName() !== ''));
      const how = this.random(3);
      if (!layer || how === 0)
        edit({ kind: 'layers', place, isNewTypeUsed: true }, () =>
          insertLayer(layout.getLayers(), this.makeName()),
        );
      else if (how === 1)
        edit({ kind: 'layers', place, layer }, () => setLayerName(place, layer, this.makeName()), {
          refactors: true,
        });
      else removeLayer(place, layer, '');
    },
    'rename a scene': (layout) =>
      renameItem(this.project, { kind: 'scene', name: layout.getName() }, this.makeName()),
    'duplicate a scene': (layout) => {
      // Keeps the project small: with 6 scenes, nothing is duplicated.
      if (this.project.layouts.length < 6)
        duplicateItem(this.project, projectItemKinds.scene, layout.getName());
    },
    'delete a scene': (layout) => {
      // Two scenes always remain, so `step` can rely on finding one.
      if (this.project.layouts.length > 2)
        removeItems(this.project, [{ kind: 'scene', name: layout.getName() }]);
    },
    'rename external events': () => {
      const events = this.pick(this.project.externalEvents);
      // Links find a scene of that name then, or nothing.
      if (events)
        renameItem(this.project, { kind: 'external-events', name: events.getName() }, this.makeName());
    },
    'rename a resource': () => {
      const resource = this.pick(this.project.resources.resources);
      if (resource) renameResource(this.project, resource, this.makeName());
    },
    'an agent adds events': async (layout) => {
      const scope = { type: 'scene', scene_name: layout.getName() };
      const event_batches = [{ event_script: `always:\n  SetNumberVariable(${this.makeName()}, +, 1)` }];
      await callTool(this.project, 'generate_events', { scope, extension_names_list: '', event_batches });
    },
    'an agent declares a variable': (layout) =>
      callTool(this.project, 'add_or_edit_variable', {
        ...{ scope: { type: 'scene', scene_name: layout.getName() }, variable_scope: 'scene' },
        ...{ variable_name_or_path: 'Score', value: 'text' },
      }),
    'an agent puts instances': (layout) =>
      callTool(this.project, 'put_2d_instances', {
        ...{ scope: { type: 'scene', scene_name: layout.getName() }, object_name: 'Keeper', layer_name: '' },
        ...{ brush_kind: 'point', brush_position: '10,20' },
      }),
    'undo or redo': () => this.travel(),
    'undo or redo again': () => this.travel(),
  };

  /**
   * Set while a dialog is open, with the target that its changes are applied to.
   */
  private dialog?: { object: vnObject; target: EditTarget; editor: CancelableEditor };

  /**
   * Opens the editor that a dialog would use, without a dialog, and makes a first change in it.
   */
  private openDialog(layout: Layout, object: vnObject): void {
    const isGlobal = this.project.getObjects().objects.includes(object);
    const place = isGlobal ? { project: this.project } : { project: this.project, layout };
    const target = { kind: 'objects', place, object } as const;
    const options = {
      ...{ serializableObject: object, targets: [target], ensurePersistentUuids: false },
      ...{ useProjectToUnserialize: this.project, onCancel() {} },
    };
    // The hook has to run before the edit below: it starts from the object without the new
    // variable, so there is something to apply or to discard.
    const { result } = renderHook(() => useSerializableObjectCancelableEditor(options));
    this.dialog = { object, target, editor: result.current };
    edit(target, () => object.getVariables().insertNew(this.makeName(), 0));
  }

  private async closeDialog(): Promise<void> {
    const { object, target, editor } = this.dialog!;
    // Cleared before the await, so the walk counts the dialog as closed from here on.
    this.dialog = undefined;
    this.log.push('close the dialog');
    // An object deleted while its dialog was open can't take changes any more, so they are
    // discarded then. The draw comes first and is used up in either case.
    if (this.random(2) === 0 || !object.isAlive) await editor.discardChanges();
    else editor.applyChanges(target, undefined, { refactors: true });
  }

  /**
   * Picks evenly among the behaviors and objects of all extensions. The project has to have at
   * least one.
   */
  private pickEntity(): ExtensionScope {
    const { project } = this;
    const scopes = project.extensions.flatMap((eventsFunctionsExtension) => [
      ...eventsFunctionsExtension.behaviors.entities.map((eventsBasedBehavior) => ({
        ...{ project, eventsFunctionsExtension, eventsBasedBehavior },
      })),
      ...eventsFunctionsExtension.objects.entities.map((eventsBasedObject) => ({
        ...{ project, eventsFunctionsExtension, eventsBasedObject },
      })),
    ]);
    return this.pick(scopes)!;
  }
  private pickFunction(): FunctionScope | undefined {
    const { project } = this;
    // Half of the picks go to an extension's own functions, the other half to those of a behavior
    // or an object.
    const owner =
      this.random(2) === 0
        ? { project, eventsFunctionsExtension: this.pick(project.extensions)! }
        : this.pickEntity();
    // The owner may have no functions; the result is undefined then, and the caller skips its
    // edit.
    const eventsFunction = this.pick(getFunctionsContainer(owner).functions);
    return eventsFunction && { ...owner, eventsFunction };
  }

  private getPlace = (layout: Layout) => ({
    project: this.project,
    layout,
    objectsContainer: layout.getObjects(),
    globalObjectsContainer: this.project.getObjects(),
  });

  private travel(): void {
    // Lists of deleted scenes, objects or events are no longer alive and must not be touched.
    const target = this.pick(this.targets.filter((each) => getUndoableContainer(each).isAlive));
    // Takes one to three moves in the same history. Each is an undo in two of three cases and a
    // redo otherwise, so redos often have something to bring back.
    if (target)
      for (let count = this.random(3); count >= 0; count--) (this.random(3) ? undoEdit : redoEdit)(target);
  }

  async step(): Promise<void> {
    // An open dialog is closed before a step in half of the cases, so its changes usually stay
    // unapplied for a few edits.
    if (this.dialog && this.random(2) === 0) await this.closeDialog();
    const [name, run] = this.pick(Object.entries(this.steps))!;
    // Logged before it runs, so that the log of a failed walk includes the step that was under
    // way.
    this.log.push(name);
    // A scene is drawn for every step, even for those that ignore it.
    await run(this.pick(this.project.layouts)!);
  }
}

test.each(seeds)(
  'after random edits %i, a preview and an autosave are the same as from a fresh start',
  async (seed) => {
    for (const method of ['info', 'warn', 'error'] as const)
      vi.spyOn(console, method).mockImplementation(() => {});
    // As on a slow computer, where long work pauses after each of its steps.
    let time = 0;
    // Each look at the clock finds 10 ms gone, so code that measures its own running time sees its
    // share used up early and pauses, which lets edits in between.
    vi.spyOn(performance, 'now').mockImplementation(() => (time += 10));
    const project = buildProjectWithUses();
    const walk = new Walk(seed, project);
    // Edits may happen while `prepareGame` runs. After it, both exports are made without an await
    // between them, so they see the same project and may differ only by what was reused.
    const checkPreview = async () => {
      const prepared = await prepareGame(project, updateCode);
      expect(exportPreview(project, prepared), walk.log.join('\n')).toEqual(exportPreview(project));
    };
    const checkAutosave = async () => {
      const saved = await serializeChanges(project);
      // Taken right after the autosave ends, so edits made during the serialization must be in its
      // text too.
      const expected = JSON.stringify(project.save());
      // Compares to a boolean, so that a failure shows the steps of the walk and not two whole
      // projects.
      expect((await saved.text()) === expected, walk.log.join('\n')).toBe(true);
    };
    for (let step = 0; step < stepsCount; step++) {
      // The checks start here in one of three rounds but are awaited only after the edits, so
      // preparing and saving overlap with them.
      const checks = walk.random(3) > 0 ? [] : [checkPreview(), checkAutosave()];
      // Users go on meanwhile.
      for (let edits = walk.random(3); edits >= 0; edits--) {
        // Passing 0 to 19 turns before each edit lets it fall on different moments of the running
        // work.
        for (let turns = walk.random(20); turns > 0; turns--) await letWorkGoOn();
        await walk.step();
      }
      // Checks never reach into the next round, and a failed one ends the walk here.
      await Promise.all(checks);
    }
  },
);
