/*
 * Defines two tools for variables: one declares, sets or deletes them, the other reads them. Both
 * first resolve the scope of the call, then let `resolveVariableScope` find the containers meant
 * by it, whether global, of a scene, an object, a group or an instance. Changes are carried out by
 * `applyVariableChanges`, and the tool turns its lists of changes and warnings into one message.
 * The text shown in the editor is built from the arguments alone, without the project, so it must
 * cope with missing or empty ones.
 */
import { type MessageDescriptor, msg } from '@foundation/i18n';
import * as z from 'zod';
import { defineTool } from '../model/defineTool';
import { refuse } from '../model/results';
import { getSceneNameFromArgs, getScopeLabel } from '../model/scopeArguments';
import { valueText } from '../model/valueText';
import { getSimplifiedVariable, getSimplifiedVariables } from '../projectSummary/simplifiedForms';
import { resolveScope, resolveWritableScope } from '../scopes/resolveScope';
import {
  resolveVariableScope,
  type VariableScopeArguments,
  variableScopeArguments,
} from '../variables/resolveVariableScope';
import {
  applyVariableChanges,
  tryFindVariable,
  type VariableChange,
  variableChange,
} from '../variables/variableChanges';

/**
 * Used when a call gives no scope, so that global variables can be reached with `variable_scope`
 * alone.
 */
const projectScope = { type: 'project' } as const;
/**
 * Applies to changes and warnings separately, so a message can hold up to 20 of each, plus a
 * closing line for either.
 */
const maxListedLines = 20;

const changeArguments = z.object({
  ...variableScopeArguments.shape,
  variables: z.array(variableChange).max(1000).optional(),
  variable_name_or_path: z
    .string()
    .optional()
    .describe('With `value`, a short form of `variables` for one variable.'),
  value: valueText.optional(),
  variable_type: z.string().optional(),
});

/**
 * The list wins over the short form when both are given. An empty list is kept as it is, since
 * `??` replaces just null and undefined, and the launch function then refuses it. A short form
 * without a name yields an empty path.
 */
function parseVariableChanges(args: z.output<typeof changeArguments>): VariableChange[] {
  const { variables, variable_name_or_path = '', value, variable_type } = args;
  return variables ?? [{ variable_name_or_path, value, variable_type }];
}

/**
 * With 25 warnings, the first 20 are followed by "... and 5 more warnings, not listed."; exactly
 * 20 lines are returned unchanged.
 */
const limitLines = (lines: string[], kind: string): string[] =>
  lines.length > maxListedLines
    ? [
        ...lines.slice(0, maxListedLines),
        `... and ${lines.length - maxListedLines} more ${kind}, not listed.`,
      ]
    : lines;

export const addOrEditVariable = defineTool({
  description:
    'Declare, set or delete variables, with the values that they have when the game or the scene starts. Example: {"scope": {"type": "scene", "scene_name": "Level"}, "variable_scope": "scene", "variables": [{"variable_name_or_path": "Score", "value": "0"}]}',
  args: changeArguments.shape,
  modifiesProject: true,
  renderForEditor({ args, shouldShowDetails }) {
    const items = parseVariableChanges(args);
    // A deleted variable is recognized by its label and has no text, even if the change came with
    // a value.
    const details = items.map(
      ({ variable_name_or_path: path, value = '', delete_this_variable: isDeleted }) =>
        isDeleted
          ? { label: msg('{path} — deleted', { path }), text: '' }
          : { label: msg('{path}', { path }), text: value },
    );
    return {
      text: describeChanges(args, items),
      hasDetailsToShow: true,
      ...(shouldShowDetails && { details }),
    };
  },
  launchFunction({ project, args }) {
    const items = parseVariableChanges(args);
    if (items.length === 0) refuse('No variable to change (the "variables" list is empty).');
    // Asks for the writable scope, unlike the reading tool below, because the containers found in
    // it are about to be changed.
    const scope = resolveWritableScope(project, args.scope ?? projectScope);
    const { changes, warnings } = applyVariableChanges(scope, resolveVariableScope(scope, args), items);
    const lines = [...limitLines(changes, 'changes'), ...limitLines(warnings, 'warnings')];
    // A single change that worked makes the call a success, even if others were skipped; their
    // warnings follow the changes in the same message. With warnings alone the call fails and the
    // message holds the reasons.
    return { success: changes.length > 0, message: lines.join('\n') || 'No variable was changed.' };
  },
});

export const inspectVariables = defineTool({
  description:
    'Read variables with their types and starting values. For a group, those of its first object. Example: {"variable_scope": "global"}',
  args: {
    ...variableScopeArguments.shape,
    variable_names_or_paths: z.array(z.string()).optional().describe('Only these, such as "Inventory[2]".'),
  },
  returns:
    '{ variables: Array<{ variableName: string; type: string; value?: string; variableChildren?: any[] }> }',
  modifiesProject: false,
  renderForEditor: ({ args }) => ({ text: describeInspection(args) }),
  launchFunction({ project, args }) {
    const { containers, description } = resolveVariableScope(
      resolveScope(project, args.scope ?? projectScope),
      args,
    );
    // A scope can stand for several containers, as a group does with its objects. Reading takes
    // the first one, as the description announces.
    const container = containers[0]!;
    const message = `Variables of ${description}.`;
    // Empty paths are dropped, so a list such as [""] reads all variables, just like no list at
    // all.
    const paths = args.variable_names_or_paths?.filter(Boolean) ?? [];
    if (paths.length === 0) return { success: true, message, variables: getSimplifiedVariables(container) };
    const missing = paths.filter((path) => !tryFindVariable(path, container));
    return {
      success: true,
      message: missing.length > 0 ? `${message} Not found: ${missing.join(', ')}.` : message,
      variables: paths.flatMap((path) => {
        const variable = tryFindVariable(path, container);
        return variable ? getSimplifiedVariable(path, variable) : [];
      }),
    };
  },
});

/**
 * The label stays empty for a scene or a missing scope, so the callers can use it directly as the
 * test for a special wording.
 */
const getChatValues = (args: VariableScopeArguments) => ({
  scene_name: getSceneNameFromArgs(args),
  object_name: args.object_name ?? '',
  nonSceneScopeLabel: args.scope && args.scope.type !== 'scene' ? getScopeLabel(args.scope) : '',
});

function describeChanges(args: VariableScopeArguments, items: VariableChange[]): MessageDescriptor {
  const paths = items.map((item) => item.variable_name_or_path).filter(Boolean);
  const values = {
    ...getChatValues(args),
    variableNames: paths.join(', '),
    variable_name_or_path: paths[0] ?? '',
  };
  // Has to come before the `switch`, whose texts name a scene that an external layout or another
  // scope doesn't supply.
  if (values.nonSceneScopeLabel)
    return msg('Update variables <0>{variableNames}</0> of {nonSceneScopeLabel}.', values);
  // Counts the items and not the paths, from which empty names were removed. Deleting one variable
  // gets the "Update" wording, since "Set" would be wrong for it.
  const setsOne = items.length === 1 && !items[0]?.delete_this_variable;
  switch (args.variable_scope) {
    case 'scene':
      return setsOne
        ? msg('Set scene variable <0>{variable_name_or_path}</0> in scene {scene_name}.', values)
        : msg('Update variables <0>{variableNames}</0> in scene {scene_name}.', values);
    case 'global':
      return setsOne
        ? msg('Set global variable <0>{variable_name_or_path}</0>.', values)
        : msg('Update global variables <0>{variableNames}</0>.', values);
    case 'instance':
      return setsOne
        ? msg('Set variable <0>{variable_name_or_path}</0> on an instance of scene {scene_name}.', values)
        : msg('Update variables <0>{variableNames}</0> on an instance of scene {scene_name}.', values);
    // Covers objects and groups.
    default:
      return setsOne
        ? msg("Set <0>{object_name}</0>'s variable <1>{variable_name_or_path}</1>.", values)
        : msg("Update <0>{object_name}</0>'s variables <1>{variableNames}</1>.", values);
  }
}

function describeInspection(args: VariableScopeArguments): MessageDescriptor {
  const values = getChatValues(args);
  const kind = args.variable_scope;
  // Objects and groups come first because their text names the object even outside a scene; the
  // general text for other scopes would leave it out.
  if (kind === 'object' || kind === 'group')
    return values.nonSceneScopeLabel
      ? msg("Inspect <0>{object_name}</0>'s variables in {nonSceneScopeLabel}.", values)
      : msg("Inspect <0>{object_name}</0>'s variables.", values);
  if (values.nonSceneScopeLabel) return msg('Inspect the variables of {nonSceneScopeLabel}.', values);
  if (kind === 'scene') return msg("Inspect scene {scene_name}'s variables.", values);
  // An instance ends up with the general wording, as the values hold no name for it.
  return kind === 'global' ? msg('Inspect global variables.') : msg('Inspect variables.');
}
