/*
 * Defines the tool that changes or deletes a scene, an external layout or a variant. A deletion is
 * handled first and ends the call; otherwise, lists that the place can't take are refused as a
 * whole, and the items are then applied one by one. A SceneChange object is handed to the helpers
 * and gathers what was done and what was refused, from which the result is made. A separate
 * function chooses the sentence that shows the call in the editor.
 */
import { removeItems } from '@editor/project/items/itemEdits';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import * as z from 'zod';
import { moveInstancesArgument, moveInstancesBetweenScopes } from '../instances/moveInstancesBetweenScopes';
import { checkNoDialogIsLost, warnIfRefused, warnIfRejected } from '../model/changeLists';
import { defineTool } from '../model/defineTool';
import { asTool } from '../model/editorChanges';
import { changesAndWarnings, refuse } from '../model/results';
import { getScopeLabel } from '../model/scopeArguments';
import { changedPropertiesArgument } from '../objects/properties';
import { applyChangedGroup, groupChange } from '../scenes/groupChanges';
import {
  applyChangedLayer,
  applyChangedLayerEffect,
  layerChange,
  layerEffectChange,
} from '../scenes/layerChanges';
import { scenePropertyNames, setPlaceProperty, variantAreaPropertyNames } from '../scenes/placeProperties';
import type { SceneChange } from '../scenes/SceneChange';
import { asInstancesScope, type InstancesScope, instancesScopeArgument } from '../scopes/instancesScope';
import { resolveWritableScope } from '../scopes/resolveScope';
import { checkScopeIsDefaultVariant } from '../scopes/scopeOperations';

const maxItems = 200;

/**
 * Kept as an object so that describeCall can take its output type, while the tool receives only
 * its shape.
 */
const changeSceneArguments = z.object({
  scope: instancesScopeArgument,
  changed_properties: changedPropertiesArgument.describe(
    `Scene: ${scenePropertyNames.join(', ')}. External layout: name, associatedScene. Variant: ${variantAreaPropertyNames.join(', ')}.`,
  ),
  changed_layers: z.array(layerChange).max(maxItems).optional(),
  changed_layer_effects: z.array(layerEffectChange).max(maxItems).optional(),
  changed_groups: z.array(groupChange).max(maxItems).optional(),
  move_instances: moveInstancesArgument.optional(),
  delete_this_scene: z
    .boolean()
    .optional()
    .describe('Deletes the scene or the external layout. The other arguments are ignored.'),
});

export const changeScene = defineTool({
  description:
    'Change or delete a scene, an external layout or a custom object variant: its properties, layers, layer effects and object groups, in this order. An item that is refused becomes a warning, and the others are applied. Example: {"scope": {"type": "scene", "scene_name": "Level"}, "changed_properties": [{"property_name": "backgroundColor", "new_value": "#202040"}], "changed_layers": [{"layer_name": "Sky", "new_layer_position": 0}], "changed_layer_effects": [{"layer_name": "Sky", "effect_name": "Old", "effect_type": "Effects::Sepia"}], "changed_groups": [{"group_name": "Enemies", "objects_to_add": ["Bat"]}]}',
  args: changeSceneArguments.shape,
  returns:
    '{ warnings?: string; movedInstancesCount?: number; movedInstancesCountByObjectName?: Record<string, number> }',
  modifiesProject: true,
  renderForEditor: ({ args }) => ({ text: describeCall(args) }),
  async launchFunction({ project, args, ...environment }) {
    const scope = asInstancesScope(resolveWritableScope(project, args.scope));
    // Returns before the other arguments are looked at, so they can neither block the deletion nor
    // be applied.
    if (args.delete_this_scene) return { success: true, message: deletePlace(scope) };

    const {
      changed_layers: layers = [],
      changed_layer_effects: effects = [],
      changed_groups: groups = [],
    } = args;
    // Placed before the first edit, so that the message can promise that nothing was changed. A
    // call that has only changed_properties or move_instances passes, even on an external layout.
    if (scope.externalLayout && layers.length + effects.length + groups.length > 0) {
      const sceneName = scope.externalLayout.getAssociatedLayout();
      refuse(
        `Layers, layer effects and object groups belong to the associated scene "${sceneName}" of ${scope.label}: use scope { type: "scene", scene_name: "${sceneName}" } to change them. Nothing was changed.`,
      );
    }
    // Also done before the first edit: a refusal by this check ends the call, and must not come
    // after other items have been applied.
    if (groups.length > 0) checkScopeIsDefaultVariant(scope);

    const change: SceneChange = { scope, environment, changes: [], warnings: [] };
    // Goes first, so the instances move while the layers and groups are as the call found them. It
    // isn't wrapped like the items below: an exception here ends the call, while a move that
    // didn't happen gives its message as a warning.
    const move = args.move_instances && moveInstancesBetweenScopes(scope, args.move_instances);
    if (move) (move.moved ? change.changes : change.warnings).push(move.message);
    // Each property has its own wrapper, so a refused one becomes a warning and the next is still
    // tried.
    for (const property of args.changed_properties ?? [])
      warnIfRefused(change, () => {
        const line = setPlaceProperty(change, property);
        // An empty line means that there is nothing to report for this property.
        if (line) change.changes.push(line);
      });
    // Layers come before effects, so that an effect is applied to the layers as this call leaves
    // them.
    for (const item of layers) warnIfRefused(change, () => applyChangedLayer(change, item));
    for (const item of effects) {
      const summary = `The effect "${item.effect_name}" could not be taken from the asset store.`;
      // Awaited inside the loop, so one effect is finished before the next starts. A rejection
      // becomes a warning, and the loop goes on.
      await warnIfRejected(change, environment.signal, applyChangedLayerEffect(change, item), summary);
      // The user can keep editing during the wait above. Going on with a deleted place would touch
      // objects that no longer exist, so the call stops here and doesn't reach the groups.
      if (!scope.initialInstances.isAlive) refuse(`The user has deleted ${scope.label}.`);
    }
    for (const item of groups) warnIfRefused(change, () => applyChangedGroup(change, item));
    // The details of a move are merged into the result. Without a move, the spread of undefined
    // adds nothing.
    return {
      ...changesAndWarnings(change.changes, change.warnings, environment.toolsVersion),
      ...move?.moved,
    };
  },
});

/**
 * Handles an external layout, then a scene. A scope with neither is a variant, which is refused
 * with the name of the tool to use instead.
 */
function deletePlace({ project, layout: scene, externalLayout, initialInstances }: InstancesScope): string {
  if (externalLayout) {
    // Must come before the removal, so that a refusal leaves the external layout in place.
    checkNoDialogIsLost(`external layout "${externalLayout.getName()}"`);
    // Read before the removal, because the message needs them and the external layout no longer
    // exists afterwards.
    const [name, count] = [externalLayout.getName(), initialInstances.getInstancesCount()];
    removeItems(project, [{ kind: 'external-layout', name }], asTool);
    return `Deleted external layout "${name}" (${count} instance(s) removed with it). Events creating its objects with \`CreateObjectsFromExternalLayout("${name}", ...)\`, if any, still name it: update or remove them.`;
  }
  if (!scene) refuse('A variant cannot be deleted here: use change_custom_object.changed_variants.');
  const name = scene.getName();
  checkNoDialogIsLost(`scene "${name}"`);
  // Has to be read while the scene still exists: after the removal, the project's first scene can
  // no longer be this one.
  const wasFirst = project.getFirstLayout() === name;
  removeItems(project, [{ kind: 'scene', name }], asTool);
  return `Deleted scene "${name}".${wasFirst ? " It has been removed as the project's first scene." : ''}`;
}

/**
 * Chooses by priority: a place that isn't a scene gets a general text, then come the deletion, the
 * move and the changed lists. A call that moves instances and also changes layers is described by
 * its move alone.
 */
function describeCall(args: z.output<typeof changeSceneArguments>): MessageDescriptor {
  const { scope, move_instances: move } = args;
  if (scope.type !== 'scene') return msg('Update the settings of {0}.', { 0: getScopeLabel(scope) });
  const values = { scene_name: scope.scene_name };
  if (args.delete_this_scene) return msg('Remove scene <0>{scene_name}</0>.', values);
  if (move)
    return msg('Move instances of scene <0>{scene_name}</0> to {0}.', {
      ...values,
      0: getScopeLabel(move.to_scope),
    });

  const { changed_properties: P, changed_layers: L, changed_layer_effects: E, changed_groups: G } = args;
  // The first row whose lists are all filled wins, so the order matters: larger combinations stand
  // before the smaller ones they contain. With properties and groups alone, the rows that need
  // layers or effects are passed over and [P, G] is found; were [P] above it, the groups would go
  // unmentioned.
  const texts: [lists: (unknown[] | undefined)[], MessageDescriptor][] = [
    [
      [P, L, E, G],
      msg('Update some scene properties, layers, effects and groups for scene {scene_name}.', values),
    ],
    [[P, L, G], msg('Update some scene properties, layers and groups for scene {scene_name}.', values)],
    [[P, E, G], msg('Update some scene properties, effects and groups for scene {scene_name}.', values)],
    [[E, L, G], msg('Update some scene effects, layers and groups for scene {scene_name}.', values)],
    [[P, G], msg('Update some scene properties and groups for scene {scene_name}.', values)],
    [[L, G], msg('Update some scene layers and groups for scene {scene_name}.', values)],
    [[E, G], msg('Update some scene effects and groups for scene {scene_name}.', values)],
    [[P, L], msg('Update some scene properties and layers for scene {scene_name}.', values)],
    [[P, E], msg('Update some scene properties and effects for scene {scene_name}.', values)],
    [[E, L], msg('Update some scene effects and layers for scene {scene_name}.', values)],
    [[P], msg('Update some scene properties for scene {scene_name}.', values)],
    [[L], msg('Update some scene layers for scene {scene_name}.', values)],
    [[E], msg('Update some scene effects for scene {scene_name}.', values)],
    [[G], msg('Update some scene groups for scene {scene_name}.', values)],
  ];
  // An empty list counts as a missing one, since its length is 0. If no list is filled, no row
  // matches and the last text is used.
  return (
    texts.find(([lists]) => lists.every((list) => list?.length))?.[1] ??
    msg('Unknown changes attempted for scene {scene_name}.', values)
  );
}
