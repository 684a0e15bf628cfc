/** Replaces the configuration of an object with JSON that an AI has edited. */
import type { Project, vnObject } from '@core/library';
import { isRecord } from '@core/tables/isRecord';
import { refactorWithSteps } from '@editor/project/edits/edit';
import { getInstancesWithAnimation, remapInstanceAnimations } from '@editor/project/objects/objectRenaming';
import { unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { untilAborted } from '@foundation/async/untilAborted';
import type { ChangeLines } from '../model/changeLists';
import { editAsTool } from '../model/editorChanges';
import { getErrorMessage, quoteNames, refuse } from '../model/results';
import type { ResolvedScope } from '../scopes/resolveScope';
import {
  getAnimationNames,
  getMissingNames,
  getPointNames,
  getStructureLock,
  type Json,
  toConfigurationJson,
} from './configurationJson';
import { checkObjectsAreNotBeingEdited } from './objectArguments';
import { checkKeptJson, checkWrittenJson, findMissingKeys, findUnstorableValue } from './rawJsonChecks';

/**
 * Caps the problems in one refusal and the keys in one warning, so that a badly wrong JSON still
 * gives a short message.
 */
const maxListed = 5;

/** Throws before it changes anything. */
export async function applyObjectRawJson(
  scope: ResolvedScope,
  object: vnObject,
  rawJson: string,
  signal: AbortSignal | undefined,
): Promise<ChangeLines> {
  const { project } = scope;
  const name = object.getName();
  const written = parseRawJson(rawJson);
  // A partial JSON is refused, not merged: the object's present keys are looked for in what was
  // written.
  const missingKeys = findMissingKeys(toConfigurationJson(object.getConfiguration()), written);
  if (missingKeys.length > 0)
    refuse(
      `\`raw_json\` must be the complete configuration of "${name}" (read it with \`include_raw_json\` and edit it): missing ${missingKeys.join(', ')}.`,
    );
  // The user can keep working in the editor during this wait. The checks that the object is still
  // alive and not open in a dialog therefore come after it, and nothing from here to the edit
  // awaits again, so their answers still hold when the object changes.
  refuseProblems(await untilAborted(checkWrittenJson(project, object.getType(), written), signal));
  if (!object.isAlive) refuse(`The user has just deleted "${name}".`);
  checkObjectsAreNotBeingEdited([object]);

  // Serialized anew instead of reusing the JSON of the missing keys check, because the
  // configuration may have changed during the wait.
  const current = toConfigurationJson(object.getConfiguration());
  // From here on `kept` counts, not `written`: it is what the object will really contain, so the
  // checks, the comparison and the edit all use it.
  const kept = readIntoCopy(project, object, written);
  refuseProblems(checkKeptJson(project, object, current, kept, getStructureLock(scope)));
  const lines: ChangeLines = { changes: [], warnings: describeLosses(written, kept) };
  // Both texts come from the same serializer, so equal text means that there is nothing to change.
  // The warnings still go back: an added key that is unknown leads here, and the caller learns
  // that it was ignored.
  if (JSON.stringify(kept) === JSON.stringify(current)) return lines;

  lines.changes.push(`Replaced the configuration of "${name}".`);
  for (const [kind, getNames] of [
    ['animations', getAnimationNames],
    ['points', getPointNames],
  ] as const) {
    const removed = getMissingNames(getNames(current), getNames(kept));
    if (removed.length > 0)
      lines.warnings.push(
        `Removed ${kind} ${quoteNames(removed)}: events referring to them were not changed.`,
      );
  }

  const [oldNames, newNames] = [getAnimationNames(current), getAnimationNames(kept)];
  // Instances are remapped by position. Going from Idle, Run to Run, Idle counts as moved, and so
  // does removing the last animation, whose position then holds undefined. Appending Jump after
  // Run does not, since each old position keeps its name.
  const haveAnimationsMoved = oldNames.some((each, index) => each !== newNames[index]);
  const findInstances = () =>
    haveAnimationsMoved
      ? getInstancesWithAnimation({ ...scope, object }, scope.eventsBasedObjectVariant)
      : [];
  // Searched before the edit, while the object still has its old configuration. The result also
  // decides whether the edit is announced as one that refactors.
  const instances = findInstances();
  const { remappedInstancesCount: remapped, resetInstancesCount: reset } = editAsTool(
    { kind: 'objects', place: scope, object, hasResourceChanged: true },
    () => {
      const isPlaced = new Set(instances);
      refactorWithSteps(['animation'], () => {
        // Searches again inside the step and leaves out the instances already found, which are
        // remapped below. Remapping one twice would undo a swap: position 0 would become 1, then 0
        // again.
        const inSteps = findInstances().filter((instance) => !isPlaced.has(instance));
        remapInstanceAnimations(inSteps, oldNames, newNames);
      });
      unserializeFromJSObject(object.getConfiguration(), kept, 'unserializeFrom', project);
      // Only these instances are counted in the messages, not those remapped in the step above.
      return remapInstanceAnimations(instances, oldNames, newNames);
    },
    { refactors: instances.length > 0 },
  );
  if (remapped > 0)
    lines.changes.push(`${remapped} instance(s) keep their starting animation at its new position.`);
  if (reset > 0)
    lines.warnings.push(
      `${reset} instance(s) started with a removed animation and now start with the first one.`,
    );
  if (haveAnimationsMoved)
    lines.warnings.push('Events using animation numbers instead of names were not changed.');
  return lines;
}

/**
 * Refuses text that is not JSON, JSON that is not an object, and values that can't be stored. The
 * last check is needed because parsing accepts more than can be written back: "1e999" becomes
 * Infinity, which JSON would then write as null.
 */
function parseRawJson(rawJson: string): Json {
  let written: unknown;
  try {
    written = JSON.parse(rawJson);
  } catch (error) {
    refuse(`\`raw_json\` is not valid JSON: ${getErrorMessage(error)}`);
  }
  if (!isRecord(written)) refuse('`raw_json` must be a JSON object.');
  const path = findUnstorableValue(written, 'raw_json');
  return path ? refuse(`\`${path}\` can't be stored (a number too large, or a reserved key).`) : written;
}

/**
 * Returns quietly if there are no problems. Repeated messages are merged before the cut, so one
 * mistake made in many frames doesn't push out the others.
 */
function refuseProblems(problems: Iterable<string>): void {
  const distinct = [...new Set(problems)];
  if (distinct.length > 0) refuse(distinct.slice(0, maxListed).join(' '));
}

/** Returns what the core library keeps of it. */
function readIntoCopy(project: Project, object: vnObject, written: Json): Json {
  // Reading into a clone lets a failure, or a later refusal, leave the real object untouched.
  const copy = object.getConfiguration().clone();
  try {
    unserializeFromJSObject(copy, written, 'unserializeFrom', project);
    // Child overrides are only read on demand.
    if (copy instanceof vn.CustomObjectConfiguration) copy.getChangedChildren();
    return toConfigurationJson(copy);
  } catch (error) {
    return refuse(`\`raw_json\` could not be read: ${getErrorMessage(error)}`);
  } finally {
    // The clone belongs to this function, so it is deleted whether reading worked or threw. The
    // returned JSON has been made by then, as the return expression is evaluated before this block
    // runs.
    copy.delete();
  }
}

/**
 * `typeof` gives "object" for arrays and null as well, which would hide a list that was kept as an
 * object.
 */
const getJsonKind = (value: unknown): string =>
  Array.isArray(value) ? 'array' : value === null ? 'null' : typeof value;

/** Warnings about the keys that were dropped, and the values that were converted. */
function describeLosses(written: Json, kept: Json): string[] {
  // A set, because list indices are removed from ignored paths: `animations[0].foo` and
  // `animations[1].foo` are both reported once, as `animations[].foo`.
  const ignored = new Set<string>();
  const retyped: string[] = [];
  // Walks both values in parallel from the written side, so defaults that the library added are
  // not reported. A changed value of the same type isn't either: "12" kept as 12 is listed, 12
  // kept as 10 is not.
  function compare(before: unknown, after: unknown, path: string): void {
    if (getJsonKind(before) !== getJsonKind(after))
      retyped.push(`${path} (written as ${getJsonKind(before)}, kept as ${getJsonKind(after)})`);
    else if (Array.isArray(before) && Array.isArray(after))
      for (const [index, item] of before.slice(0, after.length).entries())
        compare(item, after[index], `${path}[${index}]`);
    else if (isRecord(before) && isRecord(after))
      for (const [key, value] of Object.entries(before)) {
        const keyPath = path ? `${path}.${key}` : key;
        if (key in after) compare(value, after[key], keyPath);
        else ignored.add(keyPath.replace(/\[\d+\]/g, '[]'));
      }
  }
  compare(written, kept, '');

  const listFirst = (items: Iterable<string>) => [...items].slice(0, maxListed).join(', ');
  // With 8 ignored keys, five are listed, followed by "and 3 more".
  const more = ignored.size > maxListed ? ` and ${ignored.size - maxListed} more` : '';
  return [
    ...(ignored.size > 0
      ? [
          `Ignored keys: ${listFirst(ignored)}${more} (unknown for this object type, or equal to their default).`,
        ]
      : []),
    ...(retyped.length > 0 ? [`Values kept with another type: ${listFirst(retyped)}.`] : []),
  ];
}
