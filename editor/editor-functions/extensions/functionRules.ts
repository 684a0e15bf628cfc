/** The types and settings of functions, and what lifecycle functions and getters may be. */
import type { EventsFunction } from '@core/library';
import { lifecycleFunctions } from '@core/tables/lifecycleFunctions';
import {
  type ExtensionScope,
  getFunctionsContainer,
  isObjectExpressionName,
} from '@editor/extensions/edits/ExtensionScope';
import type { EditorCallbacks } from '../model/EditorFunction';
import { quoteNames, refuse } from '../model/results';
import { getEventsFunctionReferenceFromArgs, scopeArgument } from '../model/scopeArguments';
import {
  type FunctionOwner,
  getEventsFunctionTypeName,
  isLifecycleEventsFunction,
} from '../projectSummary/extensionSummary';
import { listNames, type ResolvedExtensionScope } from './extensionRules';
import { choiceSetting, flagSetting, type Settings, textSetting } from './settings';

export const functionsScopeArgument = scopeArgument(
  ['extension', 'custom_behavior', 'custom_object'],
  'Whose function.',
);

/**
 * Names a caller can pass for `functionType`. "StringExpression" has no stored type of its own:
 * `setEventsFunctionType` saves it as an "Expression" whose return type is "string".
 */
export const functionTypes = [
  'Action',
  'Condition',
  'Expression',
  'StringExpression',
  'ExpressionAndCondition',
  'ActionWithOperator',
] as const;

/**
 * "StringExpression" is not in this list although it returns a value too: choosing that type
 * already sets its return type to "string".
 */
export const valueReturningTypes = ['Expression', 'ExpressionAndCondition'];

/** What an expression can return. Parameters can have these types too. */
export const expressionTypes = [
  'number',
  'expression',
  'string',
  'stringWithSelector',
  'numberWithChoices',
  'color',
  'layer',
  'sceneName',
  'keyboardKey',
  'mouseButton',
  'easing',
  'identifier',
  'leaderboardId',
  'objectPointName',
  'objectAnimationName',
  'objectEffectName',
  'objectEffectParameterName',
  'layerEffectName',
  'layerEffectParameterName',
];

/** Projects store numbers as "expression". */
export const toStoredType = (type: string): string => (type === 'number' ? 'expression' : type);

/**
 * The behavior is tested before the object, so a scope that has both counts as a behavior. A scope
 * with neither is the extension itself.
 */
export const getOwner = (scope: ExtensionScope): FunctionOwner =>
  scope.eventsBasedBehavior ? 'behavior' : scope.eventsBasedObject ? 'object' : 'extension';

/** How the frame and the editors know a function's owner. */
export const getOwnerNames = (scope: ExtensionScope) => ({
  extensionName: scope.eventsFunctionsExtension.getName(),
  behaviorName: scope.eventsBasedBehavior?.getName(),
  objectName: scope.eventsBasedObject?.getName(),
});

/**
 * Writes two fields that must agree: the function type and the return type.
 */
function setEventsFunctionType(eventsFunction: EventsFunction, type: string): void {
  // The other names are looked up unchanged on `vn.EventsFunction`, so a name added to
  // `functionTypes` needs a constant spelled the same way there.
  const name =
    type === 'StringExpression'
      ? 'Expression'
      : (type as Exclude<(typeof functionTypes)[number], 'StringExpression'>);
  eventsFunction.setFunctionType(vn.EventsFunction[name]);
  // Runs after the new type is set, because `isExpression()` must answer for that type and not for
  // the former one. A function turned from "StringExpression" into "Action" gets its return type
  // put back to "expression", so no "string" lingers on it. A function that still counts as an
  // expression keeps the return type it had.
  if (type === 'StringExpression') eventsFunction.expressionType.setName('string');
  else if (!eventsFunction.isExpression()) eventsFunction.expressionType.setName('expression');
}

/**
 * Each entry pairs a reader with a writer for one field. Two of them translate: `functionType`
 * goes through the type names above, and `expressionType` shows a stored "expression" as "number"
 * and writes "number" back as "expression", so a value that was read can be written again
 * unchanged.
 */
export const functionSettings: Settings<EventsFunction> = {
  fullName: textSetting(
    (item) => item.getFullName(),
    (item, value) => item.setFullName(value),
  ),
  description: textSetting(
    (item) => item.getDescription(),
    (item, value) => item.setDescription(value),
  ),
  sentence: textSetting(
    (item) => item.getSentence(),
    (item, value) => item.setSentence(value),
  ),
  group: textSetting(
    (item) => item.getGroup(),
    (item, value) => item.setGroup(value),
  ),
  getterName: textSetting(
    (item) => item.getGetterName(),
    (item, value) => item.setGetterName(value),
  ),
  helpUrl: textSetting(
    (item) => item.getHelpUrl(),
    (item, value) => item.setHelpUrl(value),
  ),
  deprecationMessage: textSetting(
    (item) => item.getDeprecationMessage(),
    (item, value) => item.setDeprecationMessage(value),
  ),
  isPrivate: flagSetting(
    (item) => item.isPrivate(),
    (item, value) => item.setPrivate(value),
  ),
  isAsync: flagSetting(
    (item) => item.isAsync(),
    (item, value) => item.setAsync(value),
  ),
  isDeprecated: flagSetting(
    (item) => item.isDeprecated(),
    (item, value) => item.setDeprecated(value),
  ),
  functionType: choiceSetting(functionTypes)(getEventsFunctionTypeName, setEventsFunctionType),
  expressionType: choiceSetting(expressionTypes)(
    ({ expressionType }) => (expressionType.getName() === 'expression' ? 'number' : expressionType.getName()),
    ({ expressionType }, value) => expressionType.setName(toStoredType(value)),
  ),
};

/** `setter` can't be its own getter. */
export function checkGetterRule(
  scope: ExtensionScope,
  getterName: string | undefined,
  setter?: EventsFunction,
): void {
  // `setter` is compared by identity and not by name, and is left out even while it is still an
  // expression, which can be the case just before its type is changed.
  const getters = getFunctionsContainer(scope).functions.filter(
    (each) => each !== setter && each.isExpression(),
  );
  // Names must match exactly. A missing `getterName` matches no function and falls through to the
  // second message below.
  if (getters.some(({ name }) => name === getterName)) return;
  const problem = getterName
    ? `\`getter_name\` "${getterName}" is not an "Expression" or "ExpressionAndCondition" of this scope: an "ActionWithOperator" changes the value that function reads.`
    : 'An "ActionWithOperator" changes the value read by another function: pass `getter_name`, the name of its "Expression" or "ExpressionAndCondition".';
  refuse(`${problem} Available getters: ${listNames(getters)}.`);
}

const owners = {
  extension: { phrase: 'an extension', scopeType: 'extension' },
  behavior: { phrase: 'a custom behavior', scopeType: 'custom_behavior' },
  object: { phrase: 'a custom object', scopeType: 'custom_object' },
} as const;

/** Without the older names. */
export const getLifecycleFunctionNames = (owner: FunctionOwner): string[] =>
  lifecycleFunctions[owner].filter((name) => name !== 'onOwnerRemovedFromScene');

/**
 * Refuses a name that clashes with what Kelvaro calls or declares itself. The order matters: the
 * owner's own lifecycle names are settled first and return early, so the later checks deal with
 * regular functions. `fields` holds the wording for the caller's arguments, so that the messages
 * name what has to be removed.
 */
export function checkLifecycleFunctionRule(
  scope: ResolvedExtensionScope,
  { name, type, parametersCount }: { name: string; type: string; parametersCount: number },
  fields: { type: string; parameters: string },
): void {
  const owner = getOwner(scope);
  const { phrase } = owners[owner];
  if (isLifecycleEventsFunction(owner, name)) {
    const subject = `"${name}" is a lifecycle function called by Kelvaro on ${phrase}`;
    if (type !== 'Action')
      refuse(`${subject}: it is always an Action. Remove ${fields.type}, or give the function another name.`);
    if (parametersCount > 0)
      refuse(
        `${subject}: it takes no parameter (Kelvaro has nothing to fill them with). Remove ${fields.parameters}, or give the function another name to make it a regular action.`,
      );
    // A valid lifecycle function must not reach the search below, which would find this same owner
    // and refuse the name.
    return;
  }
  if (isObjectExpressionName(scope, name))
    refuse(
      `Every object has the expression "${name}": a function of that name would replace it in events. Give the function another name.`,
    );
  // The current owner can't be found here, since its own names returned above. When several owners
  // share the name, the first in this order is the one suggested in the message.
  const other = (['extension', 'behavior', 'object'] as const).find((each) =>
    isLifecycleEventsFunction(each, name),
  );
  if (other)
    refuse(
      `"${name}" is a lifecycle function name of ${owners[other].phrase}: Kelvaro would never call it on ${scope.label}. The lifecycle functions of ${phrase} are ${quoteNames(getLifecycleFunctionNames(owner))}. Give the function another name, or create it with a scope of type "${owners[other].scopeType}".`,
    );
}

/**
 * Returns a callback and resolves nothing yet. The reference is worked out when the link is used,
 * and if the arguments lead to no function then, the link does nothing.
 */
export const makeFunctionLink =
  (callbacks: EditorCallbacks, args: Parameters<typeof getEventsFunctionReferenceFromArgs>[0]) => () => {
    const reference = getEventsFunctionReferenceFromArgs(args);
    if (!reference) return;
    const { extensionName, functionName, behaviorName, objectName } = reference;
    callbacks.onOpenEventsFunctionsExtension(extensionName, { functionName, behaviorName, objectName });
  };
