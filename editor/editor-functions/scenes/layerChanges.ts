/*
 * Applies one requested change to a layer, or to the effects of a layer, and reports the outcome
 * as text. For a layer, the name is looked up first: a known one is deleted or changed, an unknown
 * one is created, and a request that cannot be honoured is refused by throwing. For an effect, the
 * layer must already exist; an optional asset store install comes first, then the shared effect
 * editing runs. Both paths write to the change and warning lists carried by the SceneChange, so a
 * caller reads the results there and not from a return value.
 */
import type { Layer } from '@core/library';
import { isDrafted } from '@editor/project/edits/edit';
import { insertLayer, removeLayer, renameLayerEffect, setLayerName } from '@editor/project/layerEdits';
import { clamp } from '@foundation/numbers';
import * as z from 'zod';
import { applyChangedEffect, effectChange } from '../effects/effectChanges';
import { checkIsNotInDialog, warnIfRefused } from '../model/changeLists';
import { editAsTool } from '../model/editorChanges';
import { quoteNames, refuse } from '../model/results';
import { getLayerNames } from '../scopes/instancesScope';
import type { SceneChange } from './SceneChange';

/**
 * A strict object makes zod reject unknown keys instead of dropping them, so a misspelled option
 * fails at parsing and is not silently ignored.
 */
export const layerChange = z.strictObject({
  layer_name: z.string().describe('"" is the base layer. A layer that does not exist is created.'),
  new_layer_name: z.string().optional(),
  new_layer_position: z.int().optional().describe('0 is drawn first, behind the others. New layers go last.'),
  new_visibility: z.boolean().optional().describe('When the scene starts.'),
  delete_this_layer: z.boolean().optional(),
  move_instances_to_layer: z
    .string()
    .optional()
    .describe('With `delete_this_layer`: where its instances go. Without it, they are deleted too.'),
});

/**
 * The fields of an effect change are spread in beside the layer name, so one flat item carries
 * both. applyChangedLayerEffect separates them again by destructuring.
 */
export const layerEffectChange = z.strictObject({
  layer_name: z.string().describe('"" is the base layer.'),
  ...effectChange.shape,
  asset_id: z.string().optional().describe('Takes the effect from the asset store (online services).'),
});

type LayerChange = z.output<typeof layerChange>;

const describeVisibility = (isVisible: boolean) => (isVisible ? 'visible' : 'hidden');

/** Throws if the whole item is refused. */
export function applyChangedLayer(change: SceneChange, item: LayerChange): void {
  const { layersContainer, label } = change.scope;
  const { layer_name: name, delete_this_layer: isDeletion } = item;
  // Null means that no rename is wanted: the new name is absent, empty or equal to the current
  // one. Renaming "Sky" to "Sky" therefore counts as no rename and is not taken for a clash with
  // itself.
  const newName = item.new_layer_name !== name && item.new_layer_name ? item.new_layer_name : null;
  // The base layer is the one with the empty name, so a falsy name identifies it. Both refusals
  // come before the lookup, so nothing has been edited when they throw.
  if (!name && isDeletion)
    refuse(
      'The base layer (named "") cannot be deleted: every scene must keep it. Move or delete its instances instead.',
    );
  if (!name && newName)
    refuse(
      'The base layer (named "") cannot be renamed. Create a new layer and move instances to it instead.',
    );

  if (layersContainer.hasLayerNamed(name)) {
    const layer = layersContainer.getLayer(name);
    // Checked before the branch, so that it covers deletion as well as the other changes.
    checkIsNotInDialog(layer, `layer "${name}"`);
    if (isDeletion) deleteLayer(change, layer, item);
    else changeLayer(change, layer, newName, item);
    return;
  }
  const existing = `Existing layers are: ${quoteNames(getLayerNames(change.scope))}.`;
  // Without these two refusals, a mistyped name would fall through to creation: asking to rename a
  // missing "Sky" to "Clouds" would add a layer "Sky".
  if (isDeletion) refuse(`Layer "${name}" not found in ${label}: nothing was deleted. ${existing}`);
  if (newName)
    refuse(
      `Layer "${name}" not found in ${label}: no layer was renamed. ${existing} To create a new layer, pass its name as "layer_name" and do not set "new_layer_name".`,
    );
  createLayer(change, item);
}

function createLayer({ scope, changes }: SceneChange, item: LayerChange): void {
  const { layersContainer } = scope;
  const { layer_name: name, new_visibility: isVisible } = item;
  // The lookup by the caller is exact, so variants such as " Base " or a name made of spaces
  // arrive here as unknown layers. Trimming and lowercasing catches them before a confusing twin
  // of the base layer is created.
  if (['base', ''].includes(name.trim().toLowerCase()))
    refuse(
      `Layer "${name}" was not created: the default base layer already exists and its real name is the empty string. Use "" to target it.`,
    );
  // Counted before the insertion, so the count itself is a valid position and means last. With 3
  // layers, an omitted position gives 3, 10 gives 3 and -2 gives 0.
  const count = layersContainer.getLayersCount();
  const position = clamp(item.new_layer_position ?? count, 0, count);
  // The insertion and the visibility form a single edit. A layer is visible unless the item says
  // otherwise.
  editAsTool({ kind: 'layers', place: scope, isNewTypeUsed: true }, () =>
    insertLayer(layersContainer, name, position).setVisibility(isVisible ?? true),
  );
  const visibility = isVisible === undefined ? '' : ` (initial visibility: ${describeVisibility(isVisible)})`;
  // This reports the clamped position, not the requested one, and reads the names after the
  // insertion so that the new layer is in the list.
  changes.push(
    `Layer "${name}" did not exist in ${scope.label}: created it at position ${position}${visibility}. Layers are now: ${quoteNames(getLayerNames(scope))}. If you meant to modify an existing layer, check its exact name.`,
  );
}

function deleteLayer({ scope, changes, warnings }: SceneChange, layer: Layer, item: LayerChange): void {
  // Null and the empty string differ here: null deletes the instances with the layer, while ""
  // moves them to the base layer. Hence the comparisons with null below instead of truthiness
  // tests.
  const { layer_name: name, move_instances_to_layer: heir = null } = item;
  if (heir !== null && !scope.layersContainer.hasLayerNamed(heir))
    refuse(
      `Layer "${heir}" does not exist in ${scope.label}: layer "${name}" was NOT deleted (its instances would have nowhere to go). The base layer is named "".`,
    );
  // The layer to delete still exists at this point, so naming it as its own heir passes the
  // previous check and needs this one.
  if (heir === name)
    refuse(
      `"move_instances_to_layer" is the same as the layer to delete ("${name}"): layer NOT deleted. Use another layer name, or omit it to also delete the instances.`,
    );
  removeLayer(scope, layer, heir, { origin: 'tool' });
  const fate =
    heir === null
      ? 'its instances were removed too'
      : `instances moved to ${heir ? `layer "${heir}"` : 'the base layer'}`;
  changes.push(`Removed layer "${name}" for ${scope.label} (${fate}).`);
  if (item.new_layer_position !== undefined)
    warnings.push(`"new_layer_position" was ignored: layer "${name}" was deleted.`);
}

function changeLayer(change: SceneChange, layer: Layer, newName: string | null, item: LayerChange): void {
  const { scope, changes, warnings } = change;
  const { layersContainer, label } = scope;
  const { layer_name: oldName, new_visibility: isVisible, new_layer_position: position } = item;
  // Used for edits of the layer itself. The move further down leaves the layer out of its target,
  // because it changes the order of the container.
  const target = { kind: 'layers', place: scope, layer } as const;
  // Only a warning, so the rest of the item still applies. The "nothing to change" line is for an
  // item that asks for nothing at all.
  if (item.move_instances_to_layer !== undefined)
    warnings.push(
      `"move_instances_to_layer" was ignored: it needs "delete_this_layer". To move instances and keep layer "${oldName}", use \`put_2d_instances\`/\`put_3d_instances\` with \`existing_instance_ids\`.`,
    );
  else if (!newName && isVisible === undefined && position === undefined)
    changes.push(`Layer "${oldName}" already exists in ${label}: nothing to change.`);

  // A name clash skips the rename alone: the visibility and the position are still handled below,
  // under the old name.
  if (newName && layersContainer.hasLayerNamed(newName))
    warnings.push(
      `A layer named "${newName}" already exists in ${label}: layer "${oldName}" was not renamed. To merge two layers, delete one with "delete_this_layer" and "move_instances_to_layer".`,
    );
  else if (newName) {
    editAsTool(target, () => setLayerName(scope, layer, newName), {
      refactors: true,
      renamedLayer: { oldName, newName },
    });
    changes.push(`Renamed layer "${oldName}" to "${newName}" for ${label} (events and instances updated).`);
  }
  // Read again because the rename may have just happened. After "Sky" becomes "Clouds", looking up
  // the position of "Sky" would search for a name that is gone.
  const name = layer.getName();
  if (isVisible !== undefined) {
    editAsTool(target, () => layer.setVisibility(isVisible));
    changes.push(`Set layer "${name}" initial visibility to ${describeVisibility(isVisible)} for ${label}.`);
  }
  if (position === undefined) return;
  const from = layersContainer.getLayerPosition(name);
  // The layer is already in the container, so the last position is the count minus one, unlike at
  // creation. With 4 layers, 9 becomes 3.
  const to = clamp(position, 0, layersContainer.getLayersCount() - 1);
  if (from === to) changes.push(`Layer "${name}" is already at position ${to} for ${label}.`);
  else {
    editAsTool({ kind: 'layers', place: scope }, () => layersContainer.moveLayer(from, to));
    changes.push(`Moved layer "${name}" to position ${to} for ${label}.`);
  }
}

/** Only rejects when the asset store does. */
export async function applyChangedLayerEffect(
  change: SceneChange,
  { layer_name: name, asset_id: assetId, ...item }: z.output<typeof layerEffectChange>,
): Promise<void> {
  const { scope, environment, changes, warnings } = change;
  // A missing layer is not created here, unlike in applyChangedLayer. The item is skipped with a
  // warning.
  if (!scope.layersContainer.hasLayerNamed(name)) {
    warnings.push(
      `Layer "${name}" not found. Effects skipped. Existing layers are: ${quoteNames(getLayerNames(scope))}.`,
    );
    return;
  }
  const layer = scope.layersContainer.getLayer(name);
  const effectsContainer = layer.getEffects();
  const targetLabel = `layer "${name}"`;
  let changedEffect = item;
  if (assetId) {
    const { status, effect, message } = await environment.searchAndInstallEffectAsset({
      effectsContainer,
      effectTarget: 'layer',
      // Passed as a function so that the state can be read during the install and not just before
      // it, since a dialog may open while the store is being searched.
      isInDialog: () => isDrafted(layer),
      effectName: item.effect_name,
      effectType: item.effect_type ?? null,
      exactOrPartialAssetId: assetId,
      relatedAiRequestId: environment.relatedAiRequestId,
      ...environment.getRelatedAiRequestLastMessages(),
    });
    if (status !== 'asset-installed' || !effect) {
      warnings.push(
        `No effect could be added from the asset store on ${targetLabel} for "${item.effect_name}": ${message}`,
      );
      return;
    }
    // No function is passed: the store call has already put the effect in the container, so this
    // only reports the edit.
    editAsTool({ kind: 'layers', place: scope, layer, isNewTypeUsed: true });
    changes.push(
      `Added the effect "${effect.getName()}" (${effect.getEffectType()}) from the asset store on ${targetLabel}, with its resources installed in the project.`,
    );
    // The installed effect may not bear the requested name, so the remaining changes must target
    // its actual name. The type is cleared because the effect now exists with the type from the
    // store.
    changedEffect = { ...item, effect_name: effect.getName(), effect_type: undefined };
  }
  // The dialog check is made inside the callback so that its refusal becomes a warning like those
  // of the effect change. It also comes after the await, when the layer may have been opened.
  warnIfRefused(change, () => {
    checkIsNotInDialog(layer, targetLabel);
    applyChangedEffect({
      project: scope.project,
      effectsContainer,
      changedEffect,
      targetLabel,
      targetRenderingType: layer.getRenderingType(),
      changes,
      warnings,
      // The shared code decides what to edit and passes it as a function; this wrapper adds the
      // target, which only this caller knows.
      editEffects: (apply, { isNewTypeUsed, refactors }) =>
        editAsTool({ kind: 'layers', place: scope, layer, isNewTypeUsed }, apply, { refactors }),
      renameInEvents: (oldName, newName) => renameLayerEffect(scope, layer, oldName, newName),
    });
  });
}
