/** Reads and changes effects in one way, whether they belong to a layer or to an object. */
import type { Effect, EffectMetadata, EffectsContainer, Project, PropertyDescriptor } from '@core/library';
import {
  enumerateEffectsMetadata,
  getEffectNames,
  getEffects,
  setEffectDefaultParameters,
} from '@editor/objects/effects/effectsCatalogue';
import { clamp } from '@foundation/numbers';
import * as z from 'zod';
import { type ChangeLines, warnIfRefused } from '../model/changeLists';
import { getErrorMessage, quoteNames, refuse } from '../model/results';
import {
  type ChangedProperty,
  changedPropertiesArgument,
  getPropertyEntries,
  getResourceKind,
  matchPropertyName,
  normalizePropertyValue,
  suggestProperties,
} from '../objects/properties';

/**
 * A strict object, so a misspelled key is refused and not ignored. What an item does depends on
 * whether `effect_name` exists already: `effect_type` adds a missing effect, but never changes the
 * type of an existing one. Positions may be out of range here, as they are clamped when used.
 */
export const effectChange = z.strictObject({
  effect_name: z.string().min(1).describe('The effect to change, or the name of the one to add.'),
  effect_type: z
    .string()
    .optional()
    .describe(
      'Adds an effect of this type, such as "Effects::Glow" or "Scene3D::AmbientLight". An unknown type is answered with the list of all types.',
    ),
  new_effect_name: z.string().optional(),
  new_effect_position: z.int().optional().describe('From 0. A new effect goes first by default.'),
  delete_this_effect: z.boolean().optional(),
  changed_properties: changedPropertiesArgument,
});

/**
 * All that one changed effect needs, handed unchanged from function to function. The inherited
 * `changes` and `warnings` collect the answer along the way. Every change to the container or to
 * an effect has to run inside `editEffects`, so that the owner learns of it.
 */
export interface EffectChangeRequest extends ChangeLines {
  project: Project;
  effectsContainer: EffectsContainer;
  changedEffect: z.output<typeof effectChange>;
  /** Such as `layer "Background"`. */
  targetLabel: string;
  /** The rendering type of the layer. Objects have none. */
  targetRenderingType?: string;
  /** Runs a change as an edit of the effects' owner. */
  editEffects(change: () => void, details: { isNewTypeUsed?: boolean; refactors?: boolean }): void;
  /** Rewrites the events that name a renamed effect. */
  renameInEvents?(oldName: string, newName: string): void;
}

/**
 * The provider answers an unknown type with a "bad" metadata object. Turning it into null lets
 * callers use `??` and plain truth tests.
 */
function findEffectMetadata(project: Project, type: string): EffectMetadata | null {
  const metadata = vn.MetadataProvider.getEffectMetadata(project.getCurrentPlatform(), type);
  return vn.MetadataProvider.isBadEffectMetadata(metadata) ? null : metadata;
}

/**
 * Asks whether a value is stored, not whether it is truthy, so 0 and false are returned as they
 * are. Undefined means that the effect stores nothing under this name.
 */
function getStoredValue(effect: Effect, name: string): number | string | boolean | undefined {
  if (effect.hasDoubleParameter(name)) return effect.getDoubleParameter(name);
  if (effect.hasStringParameter(name)) return effect.getStringParameter(name);
  return effect.hasBooleanParameter(name) ? effect.getBooleanParameter(name) : undefined;
}

/**
 * The metadata decides which properties are listed. `value` comes after the spread, so what this
 * effect stores wins over anything the entry carries.
 */
const getEffectPropertiesList = (effect: Effect, metadata: EffectMetadata) =>
  getPropertyEntries(metadata.getProperties()).map((entry) => ({
    ...entry,
    value: getStoredValue(effect, entry.name),
  }));

/** Effects of unknown types are left out. */
export const describeEffects = (project: Project, container: EffectsContainer) =>
  getEffects(container).flatMap((effect) => {
    const effectType = effect.getEffectType();
    const metadata = findEffectMetadata(project, effectType);
    return metadata
      ? [
          {
            effectName: effect.getName(),
            effectType,
            effectProperties: getEffectPropertiesList(effect, metadata),
          },
        ]
      : [];
  });

/** Never throws: what can't be done becomes a warning. */
export function applyChangedEffect(request: EffectChangeRequest): void {
  const { effectsContainer, changedEffect: item, targetLabel } = request;
  const name = item.effect_name;
  warnIfRefused(request, () => {
    if (effectsContainer.hasEffectNamed(name)) {
      // Deletion is decided first: with `delete_this_effect`, a rename, move or type in the same
      // item is ignored.
      if (!item.delete_this_effect) return changeEffect(request, effectsContainer.getEffect(name));
      request.editEffects(() => effectsContainer.removeEffect(name), {});
      request.changes.push(`Removed "${name}" effect on ${targetLabel}.`);
      // The removal above is done and stays. This adds a warning that the properties had no effect
      // left to go to.
      if (item.changed_properties) refuse(`Effect "${name}" not found. Skipped.`);
    } else if (item.effect_type && !item.delete_this_effect) addEffect(request, item.effect_type);
    else if (item.delete_this_effect || item.new_effect_name || item.new_effect_position !== undefined) {
      // Reached when a missing effect should be deleted, renamed or moved. The existing names let
      // the agent correct its spelling.
      const names = getEffectNames(effectsContainer);
      const existing =
        names.length > 0 ? `Existing effects are: ${quoteNames(names)}.` : 'There are no effects.';
      refuse(
        `Effect "${name}" not found on ${targetLabel}. ${existing} Nothing was changed for this effect.`,
      );
    } else refuse(`Effect "${name}" not found. Skipped. To add it, pass its \`effect_type\`.`);
  });
}

/**
 * Goes through type, rename, position and properties in that order. The first two push warnings
 * instead of refusing, because a refusal would throw and skip the steps after it.
 */
function changeEffect(request: EffectChangeRequest, effect: Effect): void {
  const { effectsContainer, changedEffect: item, targetLabel, changes, warnings, editEffects } = request;
  const { effect_name: oldName, new_effect_name: newName, new_effect_position: wantedPosition } = item;
  const type = effect.getEffectType();
  if (item.effect_type && item.effect_type !== type)
    warnings.push(
      `The "${oldName}" effect on ${targetLabel} stays a "${type}". Add the "${item.effect_type}" under another name, or delete "${oldName}" first.`,
    );
  if (newName && newName !== oldName) {
    if (effectsContainer.hasEffectNamed(newName))
      warnings.push(
        `An effect named "${newName}" already exists on ${targetLabel}: "${oldName}" was NOT renamed.`,
      );
    else {
      // The effect and the events that name it change within one edit, so no listener sees events
      // that point to the old name.
      const rename = () => {
        effect.setName(newName);
        request.renameInEvents?.(oldName, newName);
      };
      editEffects(rename, { refactors: true });
      changes.push(`Renamed the "${oldName}" effect on ${targetLabel} to "${newName}".`);
    }
  }
  // Read again because the effect may have just been renamed, and the move below finds it by name.
  const name = effect.getName();
  if (wantedPosition !== undefined) {
    // The effect is already in the list, so the last position is the count minus one: with 3
    // effects, 9 becomes 2 and -1 becomes 0.
    const position = clamp(wantedPosition, 0, effectsContainer.getEffectsCount() - 1);
    editEffects(() => effectsContainer.moveEffect(effectsContainer.getEffectPosition(name), position), {});
    changes.push(`Moved the "${name}" effect on ${targetLabel} to position ${position}.`);
  }
  if (!item.changed_properties) return;
  // An unknown type stops here, since its properties can't be checked. A rename or move made above
  // is kept.
  const metadata =
    findEffectMetadata(request.project, effect.getEffectType()) ??
    refuse(`Effect "${name}" invalid. Skipped.`);
  changes.push(...setProperties(request, effect, metadata));
}

function addEffect(request: EffectChangeRequest, type: string): void {
  const { project, effectsContainer, changedEffect: item, targetLabel, targetRenderingType } = request;
  // With both names given, the effect is created under the new one straight away, so that is the
  // name to check for duplicates.
  const name = item.new_effect_name || item.effect_name;
  if (effectsContainer.hasEffectNamed(name))
    refuse(
      `An effect named "${name}" already exists on ${targetLabel}: effect NOT added. Use another name, or target "${name}" directly with \`effect_name\` to modify it.`,
    );
  const metadata = findEffectMetadata(project, type);
  if (!metadata) {
    const types = enumerateEffectsMetadata(project).map((each) => each.type);
    refuse(
      `Effect type "${type}" is not a valid effect type. Effect "${name}" was NOT added. Effect types: ${types.join(', ')}.`,
    );
  }
  // One more than when moving, as the new effect may go after the last: with 3 effects, 9 becomes
  // 3.
  const position = clamp(item.new_effect_position ?? 0, 0, effectsContainer.getEffectsCount());
  // The defaults belong to the type, so the type is set first. All three steps form one edit,
  // which keeps a half-made effect from being seen.
  const insert = () => {
    const effect = effectsContainer.insertNewEffect(name, position);
    effect.setEffectType(type);
    setEffectDefaultParameters(effect, metadata);
  };
  request.editEffects(insert, { isNewTypeUsed: true });
  const effect = effectsContainer.getEffect(name);
  // The returned lines are dropped because the line below lists every property. A refused property
  // leaves a warning and its default value, and the effect stays.
  setProperties(request, effect, metadata);
  // Read after the properties were set, so the agent is told the final values and not the
  // defaults.
  const entries = getEffectPropertiesList(effect, metadata).map((entry) => JSON.stringify(entry));
  request.changes.push(
    `Created new "${name}" effect on ${targetLabel} at position ${position}. It properties are: ${entries.join(', ')}.`,
  );
  // Just a warning: the effect has been added and is kept. Objects pass no rendering type, so
  // neither check below applies to them.
  const warnOfMismatch = (works: string, shown: string) =>
    request.warnings.push(
      `"${name}" only works in ${works}, but ${targetLabel} is restricted to ${shown} — it may have no visible effect.`,
    );
  if (targetRenderingType === '2d' && metadata.isMarkedAsOnlyWorkingFor3D()) warnOfMismatch('3D', '2D');
  if (targetRenderingType === '3d' && metadata.isMarkedAsOnlyWorkingFor2D()) warnOfMismatch('2D', '3D');
}

/** Returns a line for each property that was set. */
function setProperties(request: EffectChangeRequest, effect: Effect, metadata: EffectMetadata): string[] {
  const lines: string[] = [];
  // Each property is guarded on its own, so a bad one doesn't hold back the rest. They are set in
  // the order given, so the last of two changes to the same property wins.
  for (const change of request.changedEffect.changed_properties ?? [])
    warnIfRefused(request, () => lines.push(setProperty(request, effect, metadata, change)));
  return lines;
}

function setProperty(
  { project, editEffects }: EffectChangeRequest,
  effect: Effect,
  metadata: EffectMetadata,
  { property_name: wantedName, new_value: text }: ChangedProperty,
): string {
  const properties = metadata.getProperties();
  // From here on `name` is the one declared by the effect, which may differ from what was asked
  // for. Storing under `wantedName` could create a parameter that the effect doesn't read.
  const { foundPropertyName: name, foundProperty: property } =
    matchPropertyName(properties, wantedName) ??
    refuse(
      `Property "${wantedName}" not on effect "${effect.getName()}". Skipped.${suggestProperties(wantedName, properties)}`,
    );
  const type = property.getType().toLowerCase();
  let value: string;
  // Both checks run before the edit starts, so a refused value never leaves an empty edit behind.
  // Their errors don't say which property was meant, so they are wrapped with its name and the
  // effect's.
  try {
    checkResource(project, property, text);
    value = normalizePropertyValue(property, text);
  } catch (error) {
    refuse(
      `"${wantedName}" of the "${effect.getName()}" effect -> "${text}": ${getErrorMessage(error)} Skipped.`,
    );
  }
  // `value` is normalized text, turned here into the kind of parameter that the type calls for:
  // "2.5" is stored as the number 2.5, and a boolean is true just for "1". Every other type,
  // resources included, is stored as text.
  editEffects(() => {
    if (type === 'number') effect.setDoubleParameter(name, Number.parseFloat(value));
    else if (type === 'boolean') effect.setBooleanParameter(name, value === '1');
    else effect.setStringParameter(name, value);
  }, {});
  return `Modified "${name}" property of the "${effect.getName()}" effect to "${text}".`;
}

/**
 * An empty name passes, which lets a resource property be cleared. Otherwise the resource must
 * exist in the project and be of the kind that the property asks for.
 */
function checkResource(project: Project, property: PropertyDescriptor, name: string): void {
  if (!name || property.getType().toLowerCase() !== 'resource') return;
  const kind =
    project.getResourcesManager().findResource(name)?.getKind() ??
    refuse(
      'no such resource in the project (resources are listed by `inspect_project_properties_resources`, a file attached by the user must first be added with `change_project_properties_resources`).',
    );
  const expectedKind = getResourceKind(property);
  // A property that declares no kind takes any resource. The resource's kind is lowercased before
  // comparing, so the expected kind has to be in lower case to match.
  if (expectedKind && kind.toLowerCase() !== expectedKind)
    refuse(`the resource has kind "${kind}" but expected "${expectedKind}".`);
}
