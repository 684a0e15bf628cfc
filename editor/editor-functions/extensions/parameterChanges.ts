/** Creates, edits, moves and deletes the parameters of a function. All entries are checked first. */

import type { EventsFunction, ParameterMetadata } from '@core/library';
import { familyOf, resourceKinds } from '@core/tables/valueTypes';
import { getReaders } from '@editor/extensions/edits/ExtensionScope';
import {
  addParameter,
  changeParameterType,
  fillBehaviorInCalls,
  getFixedParametersCount,
  getFunction,
  getUniqueParameterName,
  moveParameter,
  removeParameter,
  renameParameter,
} from '@editor/extensions/edits/parameters';
import type { ProjectScopedContainersAccessor as Accessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import * as z from 'zod';
import { asTool } from '../model/editorChanges';
import { refuse } from '../model/results';
import { valueText } from '../model/valueText';
import {
  checkBehaviorTypeExists,
  checkObjectTypeExists,
  getRenameNotice,
  getUniqueSafeName,
  listNames,
  nameArgument,
  optionalText,
  type Report,
  type ResolvedExtensionScope,
} from './extensionRules';
import { expressionTypes, toStoredType } from './functionRules';
import { makeFieldNotes, optionalFlag } from './settings';

/**
 * "number" is accepted but comes out as "expression", the stored name. Code after parsing can
 * therefore compare an entry's type with `getType()` directly, and needs no case for "number".
 */
const parameterType = z
  .enum([
    ...expressionTypes,
    'yesorno',
    'trueorfalse',
    'objectList',
    'objectListOrEmptyIfJustDeclared',
    'behavior',
    'variable',
    ...resourceKinds.map((kind) => `${kind}Resource`),
  ])
  .transform(toStoredType);

/**
 * Shared by new and changed parameters. Extra info is stored as text, so a list of choices is
 * turned into JSON here: ["Small", "Big"] becomes the string `["Small","Big"]`. A string passes
 * through as it is and is checked later by `checkParameterFields`.
 */
const fields = {
  extra_info: z
    .union([
      z.string(),
      z.array(z.union([z.string(), z.number()])).transform((choices) => JSON.stringify(choices)),
    ])
    .optional()
    .describe(
      'For "objectList", the type of object (optional). For "behavior", its type: it belongs to the object parameter before it. For "stringWithSelector" and "numberWithChoices", the list of choices.',
    ),
  label: optionalText,
  long_description: optionalText,
  optional: optionalFlag,
  default_value: valueText.optional(),
};

/**
 * Trimming comes before the length check, so a name made of spaces is refused. The object is
 * strict: a misspelled field is an error instead of being silently dropped.
 */
const newParameter = z.strictObject({
  name: nameArgument.trim().min(1).describe('Events of the function read it like a variable or an object.'),
  type: parameterType,
  ...fields,
});

/**
 * `new_index` may be any integer at this stage, even a negative one. Its real range depends on how
 * many parameters the earlier entries leave, so `planParameterChanges` checks it.
 */
const parameterChange = z.strictObject({
  parameter_name: nameArgument.trim().min(1),
  delete_this_parameter: z.boolean().optional(),
  new_name: nameArgument.trim().min(1).optional(),
  type: parameterType.optional().describe('Creates the parameter if it does not exist.'),
  new_index: z.int().optional().describe('From 0, not counting Object and Behavior.'),
  ...fields,
});

export const newParametersArgument = z.array(newParameter).max(50).optional();
export const parameterChangesArgument = z.array(parameterChange).max(100).optional();

type NewParameter = z.output<typeof newParameter>;
type ParameterChange = z.output<typeof parameterChange>;

/** A parameter as the entries planned so far leave it. */
interface Draft {
  /**
   * Changes with each planned rename, so a later entry of the same call has to use the new name.
   */
  name: string;
  type: string;
  extraInfo: string;
  /** Null until it is created. */
  parameter: ParameterMetadata | null;
}

/**
 * Copies the parameters into plain objects, so that planning can rename, move and drop them
 * without touching the project. `parameter` keeps the link to the real one.
 */
function makeDrafts(scope: ResolvedExtensionScope, eventsFunction: EventsFunction | null): Draft[] {
  const drafts = (eventsFunction?.parameters.parameters ?? []).map((parameter) => ({
    name: parameter.name,
    type: parameter.getType(),
    extraInfo: parameter.getExtraInfo(),
    parameter,
  }));
  // New functions and actions with an operator don't have them yet.
  const implicit = ['Object', 'Behavior']
    .slice(drafts.length, getFixedParametersCount(scope))
    .map((name) => ({ name, type: name.toLowerCase(), extraInfo: '', parameter: null }));
  // The fixed parameters come first, which the planning relies on when it tells them from the
  // others by position. With two fixed ones and an empty function, `slice(0, 2)` adds both
  // "Object" and "Behavior"; once the function has two parameters or more, the slice is empty.
  return [...drafts, ...implicit];
}

function isJsonList(text: string): boolean {
  try {
    return Array.isArray(JSON.parse(text));
  } catch {
    return false;
  }
}

/**
 * `extraInfo` is what the parameter would end up with, `given` what the entry passes. The first
 * check needs the former, since a behavior may keep the type it already had. The others look at
 * `given`, so an untouched old value doesn't block an unrelated edit.
 */
function checkParameterFields(
  { project }: ResolvedExtensionScope,
  { name, type, extraInfo }: Draft,
  given?: string,
): void {
  if (type === 'behavior' && !extraInfo)
    refuse(
      `The "behavior" parameter "${name}" needs \`extra_info\` with the type of the required behavior, like "MyExtension::MyBehavior".`,
    );
  if (!given) return;
  if (type === 'behavior') checkBehaviorTypeExists(project, given);
  if (familyOf(type) === 'object') checkObjectTypeExists(project, given);
  if (type === 'identifier' && !/^(scene|object)/.test(given))
    refuse(
      `\`extra_info\` of the "identifier" parameter "${name}" is the scope ("scene" or "object") followed by the name of the identifier, like "sceneLevelName".`,
    );
  if (['stringWithSelector', 'numberWithChoices'].includes(type) && !isJsonList(given))
    refuse(
      `\`extra_info\` of the "${type}" parameter "${name}" is the list of the choices, like ["Small", "Big"] (or the same list as a JSON string).`,
    );
}

/** A behavior parameter belongs to the object parameter before it. */
const findStrayBehaviors = (drafts: readonly Draft[]): Draft[] =>
  drafts.filter(({ type }, index) => {
    // Behaviors in between are skipped, so several in a row share one object: in "objectList,
    // behavior, behavior" both are fine, while in "objectList, string, behavior" the behavior is
    // stray because the nearest other parameter is a string.
    const owner = drafts.slice(0, index).findLast((each) => each.type !== 'behavior');
    return type === 'behavior' && familyOf(owner?.type ?? '') !== 'object';
  });

function checkParameterList(drafts: readonly Draft[], knownProblems: readonly Draft[]): void {
  // Matches by identity, which works because planning edits the drafts in place. A list that was
  // already wrong can still be edited, as long as no further behavior becomes stray.
  const stray = findStrayBehaviors(drafts).filter((draft) => !knownProblems.includes(draft));
  if (stray.length > 0)
    refuse(
      `A "behavior" parameter must come right after the "objectList" parameter that has the behavior: ${listNames(stray)} would not.`,
    );
}

/** For a function that is about to be created, maybe as a copy of `source`. */
export function checkNewParameters(
  scope: ResolvedExtensionScope,
  source: EventsFunction | null,
  entries: readonly NewParameter[],
): void {
  // Without a `source`, this holds just the parameters Kelvaro gives to the function, so that a
  // first "behavior" entry is judged against what will really precede it.
  const existing = makeDrafts(scope, source);
  const added = entries.map(({ name, type, extra_info: extraInfo = '' }) => ({
    name,
    type,
    extraInfo,
    parameter: null,
  }));
  for (const draft of added) checkParameterFields(scope, draft, draft.extraInfo);
  // All copied drafts are passed as known problems: what is wrong in the source is not blamed on
  // the new entries.
  checkParameterList([...existing, ...added], existing);
}

/** The function is new, so no call of it has to follow. */
export function addFunctionParameters(
  accessor: Accessor,
  entries: readonly NewParameter[],
  report: Report,
): void {
  const parameters = getFunction(accessor.getScope()).getParameters();
  for (const entry of entries) {
    // Asked again for each entry, after the previous one was added, so two entries with the same
    // name end up with different ones.
    const name = getUniqueParameterName(accessor, entry.name);
    applyParameterFields(parameters.addNewParameter(name).setType(entry.type), entry);
    report.addNote(getRenameNotice(entry.name, name));
  }
}

export interface ParameterPlan {
  changes: { entry: ParameterChange; draft: Draft; isNew: boolean }[];
  /** Afterwards, without the implicit ones. */
  ownCount: number;
}

/**
 * Plays the entries in order on drafts and refuses the whole call at the first problem, before
 * anything in the project has changed. Each entry sees the result of those before it: after "A" is
 * renamed to "B", the next entry must say "B". `applyParameterChanges` has to run the plan in the
 * same order.
 */
export function planParameterChanges(
  scope: ResolvedExtensionScope,
  eventsFunction: EventsFunction,
  entries: readonly ParameterChange[],
): ParameterPlan {
  const drafts = makeDrafts(scope, eventsFunction);
  // Taken before the entries are played, to tell old problems from those they cause.
  const knownProblems = findStrayBehaviors(drafts);
  const implicitCount = getFixedParametersCount(scope);
  // A function and not a value, so that a message lists the parameters as they stand when the
  // refusal happens.
  const listOwn = () => listNames(drafts.slice(implicitCount));

  const changes = entries.map((entry) => {
    const { parameter_name: name, new_name: newName, new_index: newIndex, type } = entry;
    const position = drafts.findIndex((each) => each.name === name);
    const existing = drafts[position];
    // Label, description, default value and the like may still be changed on these parameters; it
    // is their name, type, place and existence that are fixed.
    if (
      existing &&
      position < implicitCount &&
      (newName || type || newIndex !== undefined || entry.delete_this_parameter)
    )
      refuse(
        `"${name}" is given to every function of ${scope.label} by Kelvaro: it can't be renamed, retyped, moved or deleted. Parameters you can change: ${listOwn()}.`,
      );
    if (entry.delete_this_parameter) {
      if (!existing)
        refuse(`Parameter "${name}" not found: it cannot be deleted. Existing parameters: ${listOwn()}.`);
      // The name is free again at once, so a later entry can create another parameter with it. The
      // other fields of a deleting entry are ignored.
      drafts.splice(position, 1);
      return { entry, draft: existing, isNew: false };
    }
    if (!existing && !type)
      refuse(
        `Parameter "${name}" not found in the function. Existing parameters: ${listOwn()}. Pass \`type\` to create it instead.`,
      );

    // The empty type differs from whatever type is given, so the next step fills in a new draft
    // the same way as a retyped one.
    const draft = existing ?? { name, type: '', extraInfo: '', parameter: null };
    if (type && type !== draft.type)
      Object.assign(draft, { type, extraInfo: keepExtraInfo(draft.type, type, draft.extraInfo) });
    // An empty string counts as given and clears the old extra info; leaving the field out keeps
    // it.
    draft.extraInfo = entry.extra_info ?? draft.extraInfo;
    checkParameterFields(scope, draft, entry.extra_info);
    if (!existing || newName) {
      draft.name = getUniqueSafeName(newName ?? name, (candidate) =>
        drafts.some((each) => each !== draft && each.name === candidate),
      );
      // Checks the final name, after it was made unique, and only when it is new: an existing
      // parameter already named "Value" can still have its other fields edited.
      checkIsNotValueOfSetter(scope, eventsFunction, draft.name);
    }
    if (!existing) drafts.push(draft);
    // A new draft was pushed just above, so it counts here. With 2 fixed parameters and A, B, C
    // after them, `count` is 3 and the index may be 0 to 2.
    if (newIndex !== undefined) {
      const count = drafts.length - implicitCount;
      if (newIndex < 0 || newIndex >= count)
        refuse(
          `\`new_index\` of "${name}" must be between 0 and ${count - 1} (the position among the ${count} parameters you can change).`,
        );
      // Taken out before it goes back in, so `new_index` is the final position. Moving C to 0 in
      // the example above puts it at 2 + 0, right before A.
      drafts.splice(drafts.indexOf(draft), 1);
      drafts.splice(implicitCount + newIndex, 0, draft);
    }
    return { entry, draft, isNew: !existing };
  });
  // Waits for the last entry, because the order may be wrong in between: a behavior can be added
  // first and its object moved before it afterwards.
  checkParameterList(drafts, knownProblems);
  return { changes, ownCount: drafts.length - implicitCount };
}

/** It means something else for each type, except among those of objects. */
const keepExtraInfo = (oldType: string, newType: string, extraInfo: string): string =>
  familyOf(oldType) === 'object' && familyOf(newType) === 'object' ? extraInfo : '';

function checkIsNotValueOfSetter(
  scope: ResolvedExtensionScope,
  eventsFunction: EventsFunction,
  name: string,
): void {
  const readers = getReaders(scope, eventsFunction);
  if (name === 'Value' && readers.length > 0)
    refuse(
      `"Value" is the name Kelvaro gives to the new value received by ${listNames(readers)} (the ${readers.length > 1 ? 'actions' : 'action'} with operator reading "${eventsFunction.name}"): a parameter of "${eventsFunction.name}" cannot take it. Pick another name.`,
    );
}

/** `redeclare` is called after each step: calls are rewritten by the function's declaration. */
export function applyParameterChanges(
  accessor: Accessor,
  plan: ParameterPlan,
  report: Report,
  redeclare: () => void,
): void {
  const scope = accessor.getScope();
  const parameters = getFunction(scope).getParameters();
  for (const { entry, draft, isNew } of plan.changes) {
    const wantedName = entry.new_name ?? entry.parameter_name;
    // Creating fills the shared draft, so later entries for the same parameter reuse it. The
    // lookup by name serves the fixed parameters that were missing during planning; they can't be
    // renamed, so the draft still has the right name.
    draft.parameter ??= isNew
      ? addParameter(accessor, { name: wantedName, type: entry.type }, asTool)
      : parameters.getParameter(draft.name);
    const { parameter } = draft;
    if (entry.delete_this_parameter) {
      report.addChange(
        `Deleted parameter "${parameter.name}": the events and instructions still using it are now invalid - update them, or create the parameter again.`,
      );
      removeParameter(accessor, parameter, asTool);
      redeclare();
      continue;
    }

    // Evaluated before and after the edits to see whether the parameter now requires something
    // else. For a new parameter the former value is an empty string, which differs from the text
    // built here, so behaviors are filled in its calls even when it is optional.
    const getRequiredType = () => `${parameter.getType()} ${parameter.getExtraInfo()}`;
    const formerType = isNew ? '' : getRequiredType();
    // Spreading the generator is what runs the rename and the type change. They must come before
    // the fields, since changing the type may clear the extra info that the entry passes.
    const notes = [
      ...(isNew ? [`type "${entry.type}"`] : changeNameAndType(accessor, parameter, entry)),
      ...applyParameterFields(parameter, entry),
    ];
    redeclare();
    const from = parameters.getParameterPosition(parameter);
    // `new_index` leaves out the fixed parameters while the real list has them: with 2 of them,
    // index 1 is position 3.
    const to = entry.new_index === undefined ? from : getFixedParametersCount(scope) + entry.new_index;
    if (from !== to) {
      moveParameter(accessor, from, to, asTool);
      redeclare();
      notes.push(`moved to position ${entry.new_index}`);
    }
    // Calls may leave an optional behavior out on purpose.
    if (!parameter.isOptional() || getRequiredType() !== formerType)
      fillBehaviorInCalls(scope, parameter, asTool);
    const { name } = parameter;
    if (notes.length > 0)
      report.addChange(
        isNew
          ? `Created parameter "${name}" (${notes.join(', ')}).`
          : `Parameter "${name}": ${notes.join(', ')}.`,
      );
    if (isNew || entry.new_name) report.addNote(getRenameNotice(wantedName, name));
  }
}

/**
 * Does its work while it is iterated and yields a note for each change. Calling it without
 * consuming the result would change nothing.
 */
function* changeNameAndType(
  accessor: Accessor,
  parameter: ParameterMetadata,
  { new_name: newName, type }: ParameterChange,
) {
  const oldName = parameter.name;
  if (newName) renameParameter(accessor, parameter, newName, asTool);
  if (parameter.name !== oldName) yield `renamed from "${oldName}"`;
  if (type && type !== parameter.getType()) {
    // Must precede the type change, because `keepExtraInfo` compares the new type with the one the
    // parameter still has.
    parameter.setExtraInfo(keepExtraInfo(parameter.getType(), type, parameter.getExtraInfo()));
    changeParameterType(accessor, parameter, () => parameter.setType(type), asTool);
    yield `type set to "${type}"`;
  }
}

/** Returns a note for each field that was given. */
function applyParameterFields(parameter: ParameterMetadata, entry: NewParameter | ParameterChange): string[] {
  const { notes, set } = makeFieldNotes();
  set(entry.extra_info, (info) => parameter.setExtraInfo(info), `extra info "${entry.extra_info}"`);
  set(entry.label, (label) => parameter.setDescription(label), 'label');
  set(entry.long_description, (text) => parameter.setLongDescription(text), 'long description');
  // False is a given value as well and makes the parameter required. When the field is left out,
  // the note text is still built but not used.
  set(entry.optional, (flag) => parameter.setOptional(flag), entry.optional ? 'optional' : 'required');
  set(
    entry.default_value,
    (value) => parameter.setDefaultValue(value),
    `default value "${entry.default_value}"`,
  );
  return notes;
}
