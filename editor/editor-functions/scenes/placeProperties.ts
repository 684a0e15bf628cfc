/** Sets a property of a scene, an external layout or a variant. Each function returns a change line, or throws. */
import type { EventsBasedObjectVariant, ExternalLayout, Layout } from '@core/library';
import { renameItem } from '@editor/project/items/itemEdits';
import { setBackgroundColor } from '@editor/project/sceneSettings';
import { rgbStringToHexString } from '@foundation/colors';
import { findMissingNames } from '../instances/instanceIds';
import { checkNoDialogIsLost } from '../model/changeLists';
import { asTool, editAsTool } from '../model/editorChanges';
import { quoteNames, refuse } from '../model/results';
import type { EditorFunctionScope } from '../model/scopeArguments';
import { readNumber } from '../model/valueText';
import { type ChangedProperty, normalizeColor } from '../objects/properties';
import { asInstancesScope } from '../scopes/instancesScope';
import { getSceneNotFoundMessage, resolveScope } from '../scopes/resolveScope';
import { parseBoolean, propertyNameMatches, setGameProperty } from './gameProperties';
import type { SceneChange } from './SceneChange';

/**
 * These belong to the project and not to a scene: setting one through a scene changes it for the
 * whole game.
 */
const gamePropertyNames = [
  'gameResolutionWidth',
  'gameResolutionHeight',
  'gameOrientation',
  'gameScaleMode',
  'gameName',
] as const;
/**
 * Serves both to recognise a name and to list the choices in the refusal, so a name added here
 * also needs handling in changeSceneProperty. Names without a case of their own go to
 * setGameProperty.
 */
export const scenePropertyNames = [
  'name',
  'backgroundColor',
  'stopSoundsOnStartup',
  'isFirstScene',
  ...gamePropertyNames,
] as const;
const externalLayoutPropertyNames = ['name', 'associatedScene'] as const;
/**
 * Each suffix builds both a property name and a setter name: "MinX" gives areaMinX and
 * setAreaMinX. The spelling must therefore match the methods of the variant.
 */
const areaBounds = ['MinX', 'MinY', 'MinZ', 'MaxX', 'MaxY', 'MaxZ'] as const;
export const variantAreaPropertyNames = areaBounds.map((bound) => `area${bound}`);

/**
 * Returns the spelling from the list and not the wanted text, so that callers can compare it with
 * literals. The first match wins.
 */
const findName = <Name extends string>(names: readonly Name[], wanted: string): Name | undefined =>
  names.find((name) => propertyNameMatches(wanted, name));

const editProperties = ({ scope }: SceneChange, apply: () => void) =>
  editAsTool({ kind: 'properties', place: scope }, apply);

/** Null when there is nothing to report. */
export function setPlaceProperty(change: SceneChange, property: ChangedProperty): string | null {
  const { layout, externalLayout, eventsBasedObjectVariant: variant } = change.scope;
  // Tested before the scene because the scope of an external layout also holds its associated
  // scene. In the other order, renaming an external layout would rename that scene.
  if (externalLayout) return changeExternalLayoutProperty(change, externalLayout, property);
  // When the scope has neither a scene nor a variant, the result is the null variant itself, which
  // means nothing to report.
  return layout
    ? changeSceneProperty(change, layout, property)
    : variant && changeArea(change, variant, property);
}

function changeSceneProperty(change: SceneChange, scene: Layout, property: ChangedProperty): string | null {
  const { project } = change.scope;
  const { property_name: wantedName, new_value: text } = property;
  const name =
    findName(scenePropertyNames, wantedName) ??
    refuse(
      `Unknown scene property: "${wantedName}". Skipped. A scene has: ${scenePropertyNames.join(', ')}.`,
    );
  switch (name) {
    case 'name':
      return changeSceneName(change, scene.getName(), text);
    case 'backgroundColor': {
      // Parsed outside the edit, so that an invalid color throws before any edit starts. The
      // boolean below follows the same order.
      const color = parseBackgroundColor(text);
      editProperties(change, () => setBackgroundColor(scene, color));
      return `Set scene background color to ${rgbStringToHexString(color)}.`;
    }
    case 'stopSoundsOnStartup': {
      const value = parseBoolean(name, text);
      editProperties(change, () => scene.setStopSoundsOnStartup(value));
      return `Set stopSoundsOnStartup to ${value}.`;
    }
    case 'isFirstScene':
      // Asking for false changes nothing and reports nothing: a scene stops being the first one
      // when another is chosen.
      if (!parseBoolean(name, text)) return null;
      setGameProperty(project, 'firstLayout', scene.getName());
      return `Set "${scene.getName()}" as the first (startup) scene.`;
    default:
      // Only the game property names are left here, which is also what narrows the type of the
      // name.
      return setGameProperty(project, name, text);
  }
}

/** Returns it as "R;G;B", or throws. */
export function parseBackgroundColor(text: string): string {
  try {
    // Quotes around the value are tolerated: a quoted "#FF8000" is reduced to #ff8000, which
    // stands for 255;128;0.
    return normalizeColor(text.replaceAll('"', '').trim().toLowerCase());
  } catch {
    return refuse(`Invalid background color: "${text}". Use a color such as "255;128;0" or "#ff8000".`);
  }
}

/** Later changes find the place by its new name. Returns that name. */
function changeName(
  change: SceneChange,
  kind: 'scene' | 'external-layout',
  name: string,
  wantedName: string,
): string {
  const { project } = change.scope;
  // Assigned inside the callback, which must therefore have run by the time the scope is rebuilt
  // below. The name that renameItem returns is the one to use, since it is not assumed to equal
  // the wanted one.
  let newName = name;
  editProperties(change, () => {
    newName = renameItem(project, { kind, name }, wantedName, asTool);
  });
  const scope: EditorFunctionScope =
    kind === 'scene'
      ? { type: 'scene', scene_name: newName }
      : { type: 'external_layout', external_layout_name: newName };
  // The old scope still carries the former name and label. Replacing it on the shared change
  // object lets the next property of the same request resolve and report the renamed place; a
  // scope destructured earlier stays outdated.
  change.scope = asInstancesScope(resolveScope(project, scope));
  return newName;
}

function changeSceneName(change: SceneChange, oldName: string, wantedName: string): string {
  if (wantedName === oldName) return `Scene already named "${wantedName}".`;
  // A name made only of spaces counts as empty. Otherwise the text is passed on untrimmed.
  if (!wantedName.trim()) refuse('A scene name cannot be empty. Skipped.');
  const newName = changeName(change, 'scene', oldName, wantedName);
  return `Renamed scene "${oldName}" to "${newName}" (events and references updated).`;
}

function changeExternalLayoutProperty(
  change: SceneChange,
  externalLayout: ExternalLayout,
  { property_name: wantedName, new_value: text }: ChangedProperty,
): string {
  const name =
    findName(externalLayoutPropertyNames, wantedName) ??
    refuse(
      `Unknown external layout property: "${wantedName}". Skipped. An external layout only has \`name\` and \`associatedScene\` (its layers and groups are those of its associated scene).`,
    );
  if (name === 'associatedScene') return changeAssociatedScene(change, externalLayout, text);
  const oldName = externalLayout.getName();
  if (text === oldName) return `External layout already named "${text}".`;
  if (!text.trim()) refuse('An external layout name cannot be empty. Skipped.');
  const newName = changeName(change, 'external-layout', oldName, text);
  return `Renamed external layout "${oldName}" to "${newName}" (the events creating its objects were updated).`;
}

function changeAssociatedScene(
  change: SceneChange,
  externalLayout: ExternalLayout,
  sceneName: string,
): string {
  // For an external layout these are its own instances and not those of the associated scene,
  // which is why they can be checked against another scene.
  const { project, initialInstances } = change.scope;
  const subject = `External layout "${externalLayout.getName()}"`;
  if (sceneName === externalLayout.getAssociatedLayout())
    return `${subject} is already associated with scene "${sceneName}".`;
  // Checked here although resolveScope would also refuse, so that the message can add that the
  // association was left alone.
  if (!project.hasLayoutNamed(sceneName))
    refuse(`${getSceneNotFoundMessage(project, sceneName)} ${subject} was NOT re-associated.`);
  // The wanted scene is resolved as a full scope so that the instances are compared with its
  // objects, the global objects and its layers.
  const scene = asInstancesScope(resolveScope(project, { type: 'scene', scene_name: sceneName }));
  const { objects, layers } = findMissingNames(scene, initialInstances.instances);
  // An empty list yields false and is filtered out. Missing objects alone give one phrase; missing
  // objects and layers give two, joined with "and".
  const missing = [
    objects.length > 0 && `objects this scene does not have (nor globally): ${quoteNames(objects)}`,
    layers.length > 0 && `layers this scene does not have: ${quoteNames(layers)}`,
  ].filter(Boolean);
  if (missing.length > 0)
    refuse(
      `${subject} was NOT associated with scene "${sceneName}": its instances use ${missing.join(' and ')}. Move or erase these instances first (or add the objects/layers to the scene).`,
    );
  // Runs after the validations and just before the edit, so that a request refused for another
  // reason does not get this far.
  checkNoDialogIsLost(`external layout "${externalLayout.getName()}"`, 'change the scene of');
  // The place is built by hand because the current scope still refers to the previous scene. The
  // edit concerns the external layout alone.
  editAsTool({ kind: 'properties', place: { project, externalLayout } }, () =>
    externalLayout.setAssociatedLayout(sceneName),
  );
  return `${subject} is now associated with scene "${sceneName}".`;
}

function changeArea(
  change: SceneChange,
  variant: EventsBasedObjectVariant,
  { property_name: wantedName, new_value: text }: ChangedProperty,
): string {
  // Matches against the full property name but keeps the bare suffix, which the setter name below
  // needs.
  const bound =
    areaBounds.find((each) => propertyNameMatches(wantedName, `area${each}`)) ??
    refuse(
      `Unknown custom object variant property: "${wantedName}". Skipped. A variant only has ${variantAreaPropertyNames.join(', ')} (the scene properties and the custom object settings are changed elsewhere).`,
    );
  const value = readNumber(text);
  // NaN and the infinities are both refused before the edit, and the message quotes the text as it
  // was received.
  if (!Number.isFinite(value)) refuse(`"area${bound}" must be a number (got "${text}"). Skipped.`);
  // The setter is chosen by name: "MaxY" calls setAreaMaxY.
  editProperties(change, () => variant[`setArea${bound}`](value));
  return `Set area${bound} to ${value} for ${change.scope.label}.`;
}
