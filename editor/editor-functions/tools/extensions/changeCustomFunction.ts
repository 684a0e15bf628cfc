/*
 * Changes, renames or deletes one function of an extension. A call is first planned, with its
 * checks made against the values the function will end up with, then applied in a fixed order:
 * settings, parameters, name. A shared report collects what really changed, and decides whether
 * the extension must be finished, whether its code is generated again and what the message says.
 * Deletion takes a separate path that ignores the other arguments.
 */
import type { EventsFunction } from '@core/library';
import {
  editExtension,
  ensureProperParameters,
  getFunctionsContainer,
  getReaders,
  isLifecycleFunctionName,
} from '@editor/extensions/edits/ExtensionScope';
import { getFunctionReference, setFunctionName } from '@editor/extensions/edits/functionEdits';
import { getSentencePlaceholders } from '@editor/extensions/edits/getSentenceErrorText';
import { changeReturnType } from '@editor/extensions/edits/parameters';
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import { describeCallForms, getGeneratedCallForms } from '../../extensions/callForms';
import {
  finishExtensionChange,
  getRenameNotice,
  getRequestedNewName,
  joinSentences,
  listNames,
  nameArgument,
  nothingChanged,
  Report,
  type ResolvedExtensionScope,
  resolveWritableExtensionScope,
} from '../../extensions/extensionRules';
import {
  checkGetterRule,
  checkLifecycleFunctionRule,
  functionSettings,
  functionsScopeArgument,
  getOwnerNames,
  makeFunctionLink,
  valueReturningTypes,
} from '../../extensions/functionRules';
import {
  applyParameterChanges,
  parameterChangesArgument,
  planParameterChanges,
} from '../../extensions/parameterChanges';
import {
  changedSettingsArgument,
  isDescriptiveSetting,
  type PlannedSetting,
  planSettings,
} from '../../extensions/settings';
import { checkNoDialogIsLost } from '../../model/changeLists';
import { defineTool } from '../../model/defineTool';
import type { EditorFunctionContext } from '../../model/EditorFunction';
import { asTool } from '../../model/editorChanges';
import { quoteNames, refuse } from '../../model/results';
import { getEventsFunctionTypeName } from '../../projectSummary/extensionSummary';
import { getEventsFunctionInScope, withAccessor } from '../../scopes/scopeOperations';

const shape = {
  scope: functionsScopeArgument,
  function_name: z.string(),
  changed_settings: changedSettingsArgument(functionSettings).describe(
    '"functionType" and "expressionType" take the values of `create_custom_function`.',
  ),
  changed_parameters: parameterChangesArgument.describe(
    'Calls follow. They get an empty value for a new parameter.',
  ),
  new_name: nameArgument.optional().describe('Calls follow.'),
  delete_this_function: z.boolean().optional(),
};

type Args = z.output<z.ZodObject<typeof shape>>;

export const changeCustomFunction = defineTool({
  description:
    'Change the settings or parameters of a function, rename it or delete it. Its events are changed with `generate_events`. Example: {"scope":{"type":"custom_behavior","extension_name":"Combat","custom_behavior_name":"Health"},"function_name":"Hit","changed_parameters":[{"parameter_name":"Damage","new_name":"Amount"}]}',
  args: shape,
  returns: '{ extensionName: string; functionName: string; callForms: string[] }',
  modifiesProject: true,
  renderForEditor({ args, editorCallbacks }) {
    const values = { function_name: args.function_name, extensionName: args.scope.extension_name };
    // A deletion has no link, as there will be no function left to open.
    return args.delete_this_function
      ? { text: msg('Delete the function <0>{function_name}</0> of extension {extensionName}.', values) }
      : {
          text: msg('Update the function <0>{function_name}</0> of extension {extensionName}.', values),
          links: { 0: makeFunctionLink(editorCallbacks, args) },
        };
  },
  async launchFunction(context) {
    const { project, args } = context;
    const scope = resolveWritableExtensionScope(project, args.scope);
    const eventsFunction = getEventsFunctionInScope(scope, args.function_name);
    // Deletion wins over everything else in the call: settings, parameters and a new name passed
    // along with it are not even checked.
    if (args.delete_this_function) return deleteFunction(context, scope, eventsFunction);

    // Everything is planned before the first edit, so that a refusal comes while the function is
    // still as it was.
    const { settings, parameters, newName } = planChanges(scope, eventsFunction, args);
    const ownerNames = getOwnerNames(scope);
    const { extensionName } = ownerNames;
    // Handed to the parameter changes as well, which can then refresh the declarations of the
    // extension between their own steps.
    const redeclare = () => context.reloadExtensionMetadata(extensionName);
    const report = new Report();
    applySettings(scope, eventsFunction, settings, report);
    // The settings may just have altered what the function declares, so the declarations are
    // refreshed before the parameters are touched.
    if (report.hasChanged) redeclare();
    withAccessor(
      scope,
      (accessor) => applyParameterChanges(accessor, parameters, report, redeclare),
      eventsFunction,
    );
    // A new parameter can't be in a sentence written before it existed, so the caller is told
    // which placeholders are lacking. The sentence itself is left alone.
    if (parameters.changes.some(({ isNew }) => isNew))
      report.addNote(describeMissingPlaceholders(scope, eventsFunction));
    // Comes last, so the steps above still work under the old name.
    if (newName) {
      setFunctionName({ ...scope, eventsFunction }, newName, asTool);
      report.addChange(`Renamed to "${newName}": the events calling it were updated.`);
      report.addNote(getRenameNotice(args.new_name?.trim() ?? '', newName));
    }
    // The last argument is true only if a reported change affects the generated code. Rewording a
    // description alone doesn't.
    if (report.hasChanged) finishExtensionChange(context, scope, report.needsCodeRegeneration);

    // Read after the renaming, so the message, the call forms and the result carry the final name.
    const functionName = eventsFunction.getName();
    const callForms = getGeneratedCallForms(scope, eventsFunction);
    const subject = `"${functionName}" of ${scope.label}`;
    const result = report.hasChanged
      ? {
          success: true,
          message: joinSentences(`Function ${subject}: ${report}`, describeCallForms(callForms)),
        }
      : nothingChanged(
          `Nothing changed on the function ${subject}: it already had these values. Pass \`changed_settings\`, \`changed_parameters\`, \`new_name\` or \`delete_this_function\` to change something.`,
        );
    return { ...result, extensionName, functionName, callForms };
  },
});

/**
 * Turns the arguments into planned changes, or refuses them. The settings go first because the
 * other checks need the final type: turning an "ActionWithOperator" into another type and changing
 * its parameters is accepted in a single call.
 */
function planChanges(scope: ResolvedExtensionScope, eventsFunction: EventsFunction, args: Args) {
  const { name } = eventsFunction;
  const { settings, type, getterName } = planFunctionSettings(scope, eventsFunction, args);
  if (type === 'ActionWithOperator' && args.changed_parameters?.length)
    refuse(
      `"${name}" is an "ActionWithOperator": it declares no parameter, Kelvaro builds them from its getter "${getterName}" (the parameters of the getter, plus the "Value" being set). Change the parameters of the getter ("${getterName}") instead, or read another one with \`changed_settings\` "getterName".`,
    );
  const parameters = planParameterChanges(scope, eventsFunction, args.changed_parameters ?? []);

  const newName = getRequestedNewName(args.new_name, name);
  const isLifecycle = isLifecycleFunctionName(scope, name);
  const functions = getFunctionsContainer(scope);
  // Only the renaming is refused for a lifecycle function. Its settings and parameters can still
  // change, subject to the rule checked below.
  if (newName && isLifecycle)
    refuse(
      `"${name}" is a lifecycle function: Kelvaro calls it under this exact name, so it cannot be renamed. Create another function and call it from "${name}", or delete "${name}".`,
    );
  if (newName && functions.hasEventsFunctionNamed(newName))
    refuse(
      `Name "${newName}" is already used by another function of ${scope.label}. Existing functions: ${listNames(functions.functions)}. Pass a free name in \`new_name\`.`,
    );
  // The rule concerns the final name, type and number of parameters together. It therefore runs
  // for an ordinary function receiving a new name, which may be a lifecycle one, and for a
  // lifecycle function that keeps its name.
  if (newName || isLifecycle)
    checkLifecycleFunctionRule(
      scope,
      { name: newName ?? name, type, parametersCount: parameters.ownCount },
      { type: '`functionType`', parameters: '`changed_parameters`' },
    );
  return { settings, parameters, newName };
}

/**
 * Plans the settings and works out the type and getter that the function will have once they are
 * applied, which its checks and those of `planChanges` rely on.
 */
function planFunctionSettings(scope: ResolvedExtensionScope, eventsFunction: EventsFunction, args: Args) {
  const planned = planSettings(functionSettings, args.changed_settings);
  // The last entry wins when a setting is passed twice, as it does when they are applied in order:
  // "Action" followed by "Condition" gives "Condition". A setting that isn't passed keeps its
  // current value.
  const getFinal = (settingName: string, current: string) =>
    String(planned.findLast(({ name }) => name === settingName)?.value ?? current);
  const currentType = getEventsFunctionTypeName(eventsFunction);
  const type = getFinal('functionType', currentType);
  const getterName = getFinal('getterName', eventsFunction.getGetterName());
  // Checked whenever the final type is this one, even if neither the type nor the getter is being
  // changed.
  if (type === 'ActionWithOperator') checkGetterRule(scope, getterName, eventsFunction);

  const { name } = eventsFunction;
  const returnsValue = type === 'StringExpression' || valueReturningTypes.includes(type);
  const readers = getReaders(scope, eventsFunction);
  // Readers are the actions that use this function as their getter. They only block a change to a
  // type that returns nothing; moving between two types that return a value is fine.
  if (readers.length > 0 && type !== currentType && !returnsValue)
    refuse(
      `"${name}" is the getter of ${listNames(readers)}: an "ActionWithOperator" changes the value its getter returns, so "${name}" must keep a type returning a value (${quoteNames(valueReturningTypes)}). Change or delete ${readers.length > 1 ? 'these actions' : 'this action'} first.`,
    );
  // Last, because a new type resets them.
  const expressionTypes = planned.filter((setting) => setting.name === 'expressionType');
  // Judged on the final type, so passing a value-returning "functionType" in the same call makes
  // "expressionType" acceptable.
  if (expressionTypes.length > 0 && !returnsValue)
    refuse(
      `"expressionType" says what a function returns, and a "${type}" returns nothing. Only ${quoteNames(valueReturningTypes)} return a value: change \`functionType\` too, or drop "expressionType".`,
    );
  // Moves "expressionType" to the end and keeps the order of the rest: [expressionType,
  // getterName, functionType] becomes [getterName, functionType, expressionType].
  const settings = [...planned.filter((setting) => !expressionTypes.includes(setting)), ...expressionTypes];
  return { settings, type, getterName };
}

function applySettings(
  scope: ResolvedExtensionScope,
  eventsFunction: EventsFunction,
  settings: readonly PlannedSetting<EventsFunction>[],
  report: Report,
): void {
  for (const setting of settings) {
    // Tested just before applying, not while planning, since an earlier setting may have altered
    // this one. An "expressionType" reset by a new type is thus written again, while values
    // already in place stay out of the report.
    if (setting.isSet(eventsFunction)) continue;
    // These three determine what the function returns or which parameters it has, so they take the
    // path that also updates what depends on them.
    if (['functionType', 'expressionType', 'getterName'].includes(setting.name))
      changeType(scope, eventsFunction, setting);
    else setting.apply(eventsFunction);
    report.addChange(
      `${setting.name} set to ${setting.formattedValue}.`,
      !isDescriptiveSetting(setting.name),
    );
  }
}

/**
 * Applies a setting through `changeReturnType`, which receives the change as a callback instead of
 * finding it already made.
 */
function changeType(
  scope: ResolvedExtensionScope,
  eventsFunction: EventsFunction,
  setting: PlannedSetting<EventsFunction>,
): void {
  // The parameters are put right within the same change, so the function is never left between its
  // new type and its old parameters once the callback ends.
  const change = () => {
    setting.apply(eventsFunction);
    ensureProperParameters(scope);
  };
  withAccessor(scope, (accessor) => changeReturnType(accessor, change, asTool), eventsFunction);
}

/**
 * Returns an empty string when nothing is lacking, and also when the sentence itself is empty,
 * since there is then no text to complete.
 */
function describeMissingPlaceholders(scope: ResolvedExtensionScope, eventsFunction: EventsFunction): string {
  const { sentence } = eventsFunction;
  const missing = getSentencePlaceholders({ ...scope, eventsFunction }).filter(
    (each) => !sentence.includes(each),
  );
  return sentence && missing.length > 0
    ? `Its "sentence" ("${sentence}") lacks ${missing.join(', ')}: set it again.`
    : '';
}

/**
 * Removes the function without updating its callers, and says so in the message.
 */
async function deleteFunction(
  context: EditorFunctionContext,
  scope: ResolvedExtensionScope,
  eventsFunction: EventsFunction,
) {
  // Both names are read up front, because the message and the result need them after the function
  // has left its container.
  const functionName = eventsFunction.getName();
  const ownerNames = getOwnerNames(scope);
  checkNoDialogIsLost(`function "${functionName}"`);
  // A reference going to null describes a removal, where a renaming would have a target.
  editExtension(scope, () => getFunctionsContainer(scope).removeEventsFunction(functionName), {
    ...asTool,
    refactors: true,
    items: [{ from: getFunctionReference(scope, functionName), to: null }],
  });
  finishExtensionChange(context, scope);
  const message = `Deleted the function "${functionName}" of ${scope.label}. The events calling it are now invalid: update them, or create the function again.`;
  // A deleted function can't be called, so the list of call forms is empty.
  return { success: true, message, extensionName: ownerNames.extensionName, functionName, callForms: [] };
}
