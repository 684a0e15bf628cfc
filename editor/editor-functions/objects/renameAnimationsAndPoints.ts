/** Renames the animations and points of an object, in its events and in all copies of a custom object's child. */
import type { vnObject } from '@core/library';
import { renameObjectAnimation, renameObjectPoint } from '@editor/project/objects/objectRenaming';
import { unserializeFromJSObject } from '@editor/project/serialization/serialization';
import type { ChangeLines } from '../model/changeLists';
import { editAsTool } from '../model/editorChanges';
import { quoteNames, refuse } from '../model/results';
import type { ResolvedScope } from '../scopes/resolveScope';
import {
  getAnimationNames,
  getAnimations,
  getChildOverrides,
  getFrames,
  getName,
  getPointNames,
  getPoints,
  getStructureLock,
  type Json,
  reservedPointNames,
  toConfigurationJson,
} from './configurationJson';
import { getAllObjects } from './findObjects';
import { checkObjectsAreNotBeingEdited } from './objectArguments';

interface Rename {
  old_name: string;
  new_name: string;
  /**
   * Position among the object's current animations. It is needed when several share `old_name`,
   * and is not used for points.
   */
  index?: number;
}

/**
 * The index is always known here: either the one passed, or the one found from a unique name.
 */
interface AnimationRename extends Required<Rename> {
  /** Events can only mean it if its name was unique. */
  hasReferences: boolean;
}

/** A configuration to rewrite. */
interface Target {
  /**
   * The object whose configuration `json` replaces. For an override this is the parent object that
   * holds it, not the child.
   */
  object: vnObject;
  /**
   * `part` has to be inside this same object: names are changed through `part`, but `json` is what
   * gets written back.
   */
  json: Json;
  /** Where in `json` the names are: all of it, or the override of a child. */
  part: Json;
  /**
   * Starts the refusal messages, so that the reader knows which copy is in conflict.
   */
  label: string;
}

/** Throws before it changes anything. */
export function renameObjectAnimationsAndPoints(
  scope: ResolvedScope,
  object: vnObject,
  renamedAnimations: readonly Rename[],
  renamedPoints: readonly Rename[],
): ChangeLines {
  const name = object.getName();
  const lock = getStructureLock(scope);
  if (lock) refuse(`Animations and points can't be renamed ${lock}: rename them on the default variant.`);
  // Renames are first made in this JSON. The configuration itself is not written until
  // `editAsTool` runs, so a refusal before then leaves the project as it was.
  const json = toConfigurationJson(object.getConfiguration());
  if (renamedAnimations.length > 0 && getAnimations(json).length === 0)
    refuse(`"${name}" has no animations to rename.`);
  if (renamedPoints.length > 0 && getFrames(json).length === 0)
    refuse(
      `"${name}" has no points to rename (only Sprites and custom objects with animations have points).`,
    );
  // The pairs are checked first, because the checks after them count on no name being both old and
  // new.
  checkRenamePairs('animation', renamedAnimations);
  checkRenamePairs('point', renamedPoints);
  checkPointRenames(getPointNames(json), renamedPoints);
  const animations = resolveAnimationRenames(getAnimationNames(json), renamedAnimations);

  renameInJson(json, animations, renamedPoints);
  // This filter also does work: `renameInCopy` rewrites the names in the copy's JSON, or refuses
  // on a conflict. Copies without any of the names are dropped and not written.
  const copies = collectChildRenameTargets(scope, name).filter((copy) =>
    renameInCopy(copy, animations, renamedPoints),
  );
  const targets = [{ object, json }, ...copies];
  // Has to wait until the copies are known, as they are changed too, and must come before the edit
  // starts.
  checkObjectsAreNotBeingEdited(targets.map((target) => target.object));

  const lines: ChangeLines = { changes: [], warnings: [] };
  const context = { ...scope, object };
  editAsTool(
    { kind: 'objects', place: scope, object },
    () => {
      // Configurations are written before the events are updated, for the object itself and for
      // each copy.
      for (const target of targets)
        unserializeFromJSObject(
          target.object.getConfiguration(),
          target.json,
          'unserializeFrom',
          scope.project,
        );
      // Events refer to animations by name. They are updated when the name belonged to one
      // animation; otherwise a rename would also redirect events meant for the others.
      for (const { old_name: oldName, new_name: newName, index, hasReferences } of animations) {
        if (hasReferences) {
          renameObjectAnimation(context, oldName, newName);
          lines.changes.push(`Renamed animation "${oldName}" to "${newName}" (events updated).`);
          continue;
        }
        lines.changes.push(`Named the animation at index ${index} "${newName}".`);
        // An animation that had no name gets no warning, since there was no name for events to
        // use.
        if (oldName)
          lines.warnings.push(
            `Several animations were named "${oldName}": events referring to "${oldName}" were not changed.`,
          );
      }
      for (const { old_name: oldName, new_name: newName } of renamedPoints) {
        renameObjectPoint(context, oldName, newName);
        lines.changes.push(`Renamed point "${oldName}" to "${newName}" (events updated).`);
      }
    },
    { refactors: true },
  );
  if (copies.length > 0)
    lines.changes.push(`Also renamed in ${copies.length} variant(s) or override(s) of the child "${name}".`);
  return lines;
}

const countOf = (names: readonly string[], name: string): number =>
  names.filter((each) => each === name).length;

function checkRenamePairs(kind: string, renames: readonly Rename[]): void {
  for (const { old_name: oldName, new_name: newName } of renames) {
    if (!newName) refuse(`A new ${kind} name must not be empty.`);
    // Comes before the next test, which would also match this pair but give a less fitting
    // message.
    if (newName === oldName) refuse(`"${oldName}" is renamed to itself.`);
    // Renames are applied to events one after the other. With A to B and B to C in one call,
    // events that used A could end up on C.
    if (renames.some((other) => other.old_name === newName))
      refuse(
        `"${newName}" is both renamed and a new name in the same call: rename in separate calls (through a temporary name for a swap).`,
      );
  }
}

function checkPointRenames(names: readonly string[], renames: readonly Rename[]): void {
  const oldNames = renames.map((rename) => rename.old_name);
  // Existing and new names in one list: a new name found twice is either taken already or wanted
  // by two renames. Points `A, B` with A to B give `A, B, B`, which is refused.
  const allNames = [...names, ...renames.map((rename) => rename.new_name)];
  for (const { old_name: oldName, new_name: newName } of renames) {
    if (!names.includes(oldName)) refuse(`No point is named "${oldName}" (points: ${quoteNames(names)}).`);
    if (countOf(oldNames, oldName) > 1) refuse(`Point "${oldName}" is renamed twice.`);
    if (reservedPointNames.includes(newName)) refuse(`A point can't be named "${newName}".`);
    if (countOf(allNames, newName) > 1) refuse(`Two points would be named "${newName}".`);
  }
}

/**
 * Gives each rename a definite index and decides if events can follow it. Refuses when a name is
 * unknown, ambiguous or not at the given index.
 */
function resolveAnimationRenames(names: readonly string[], renames: readonly Rename[]): AnimationRename[] {
  const existing = `(animations: ${quoteNames(names)})`;
  // A working copy that takes the new names as they are resolved, while `names` keeps the old ones
  // for lookups.
  const newNames = [...names];
  const resolved = renames.map((rename) => {
    const { old_name: oldName, index = names.indexOf(oldName) } = rename;
    const count = countOf(names, oldName);
    if (rename.index === undefined) {
      if (count === 0) refuse(`No animation is named "${oldName}" ${existing}.`);
      if (count > 1)
        refuse(`Several animations are named "${oldName}": pass the \`index\` of the one to rename.`);
    }
    // Also catches an index out of range, where `names[index]` is undefined.
    if (names[index] !== oldName)
      refuse(`The animation at index ${index} is not named "${oldName}" ${existing}.`);
    // The slot no longer has its old name, so an earlier rename in this call took it.
    if (newNames[index] !== oldName) refuse(`The animation at index ${index} is renamed twice.`);
    newNames[index] = rename.new_name;
    // For names `Run, Run, Idle`, renaming index 1 has no references, because `Run` is shared;
    // renaming `Idle` has.
    return { ...rename, index, hasReferences: oldName !== '' && count === 1 };
  });
  // Runs once all renames are in place. Only the new names are tested, so duplicates that were
  // already there don't block the call.
  for (const { new_name: newName } of renames)
    if (countOf(newNames, newName) > 1) refuse(`Two animations would be named "${newName}".`);
  return resolved;
}

function renameInJson(json: Json, animations: readonly Required<Rename>[], points: readonly Rename[]): void {
  // The index was resolved against the same list of animations, so the entry exists.
  for (const { index, new_name: name } of animations) getAnimations(json)[index]!.name = name;
  // Looks up each point's old name once, so a point gets one new name at most and others keep
  // theirs.
  for (const point of getPoints(json))
    point.name = points.find((rename) => rename.old_name === getName(point))?.new_name ?? point.name;
}

/** Only changes the JSON. False if the copy has none of the names. */
function renameInCopy(
  { part, label }: Target,
  allAnimations: readonly AnimationRename[],
  allPoints: readonly Rename[],
): boolean {
  const [animationNames, pointNames] = [getAnimationNames(part), getPointNames(part)];
  // The copy may order its animations differently, so the index is found again by name. Renames
  // without references are left out: with a shared name, nothing tells which animation of the copy
  // is meant.
  const animations = allAnimations
    .map((rename) => ({ ...rename, index: animationNames.indexOf(rename.old_name) }))
    .filter(({ hasReferences, index }) => hasReferences && index >= 0);
  for (const { old_name: oldName, new_name: newName } of animations)
    if (countOf(animationNames, oldName) > 1 || animationNames.includes(newName))
      refuse(`${label} has several animations named "${oldName}", or one already named "${newName}".`);
  // A copy may lack some of the points; just those it has are checked and renamed.
  const points = allPoints.filter((rename) => pointNames.includes(rename.old_name));
  for (const { new_name: newName } of points)
    if (pointNames.includes(newName)) refuse(`${label} already has a point named "${newName}".`);
  renameInJson(part, animations, points);
  return animations.length + points.length > 0;
}

/** The same child in the named variants, and its overrides in the objects of this type. */
function collectChildRenameTargets(scope: ResolvedScope, childName: string): Target[] {
  const { project, eventsFunctionsExtension: extension, eventsBasedObject: customObject } = scope;
  // Outside a custom object of an extension, the object is nobody's child and has no copies.
  if (!extension || !customObject) return [];
  const inVariants = customObject.variants.variants.flatMap((variant) => {
    const object = variant.getObjects().findObject(childName);
    if (!object) return [];
    const json = toConfigurationJson(object.getConfiguration());
    return { object, json, part: json, label: `The child "${childName}" of variant "${variant.getName()}"` };
  });
  // Objects refer to a custom object by this full type, such as `MyExtension::MyObject`.
  const type = `${extension.getName()}::${customObject.getName()}`;
  const overrides = getAllObjects(project)
    .filter((object) => object.getType() === type)
    .flatMap((object) => {
      const json = toConfigurationJson(object.getConfiguration());
      // Objects that don't override this child hold no names of their own to rename, and are
      // skipped.
      const part = getChildOverrides(json).find(([name]) => name === childName)?.[1];
      return part
        ? { object, json, part, label: `The override of child "${childName}" in "${object.getName()}"` }
        : [];
    });
  return [...inVariants, ...overrides];
}
