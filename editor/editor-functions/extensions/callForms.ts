/** How EventScript calls a function of an extension, read from the declaration that the editor generated for it. */
import type { EventsFunction, ExpressionMetadata, InstructionMetadata } from '@core/library';
import {
  type ExtensionScope,
  getEntity,
  getFunctionsContainer,
  isLifecycleFunctionName,
} from '@editor/extensions/edits/ExtensionScope';
import { getFixedParametersCount } from '@editor/extensions/edits/parameters';
import { getWrittenParameters } from '../docs/signatures';
import { getEventsFunctionTypeName } from '../projectSummary/extensionSummary';

/**
 * Keyed by parameter type: the sample operator to print where a call expects one. A type found
 * here also marks the parameter after it as the operand.
 */
const operatorPlaceholders: Partial<Record<string, string>> = { operator: '=', relationalOperator: '>' };

/**
 * Gives one placeholder for each written parameter, in call order. For a behavior's action that
 * takes an operator, the result is `Object, Behavior, =, Value`.
 */
function getCallFormPlaceholders(
  scope: ExtensionScope,
  metadata: InstructionMetadata | ExpressionMetadata,
): string[] {
  const parameters = getWrittenParameters(metadata);
  return parameters.map((parameter, index) => {
    if (index < getFixedParametersCount(scope)) return index === 0 ? 'Object' : 'Behavior';
    // Looks at the previous parameter, so an operand reads "Value" whatever its own name is. At
    // index 0 there is no previous one, and the empty key finds nothing.
    if (operatorPlaceholders[parameters[index - 1]?.getType() ?? '']) return 'Value';
    return operatorPlaceholders[parameter.getType()] ?? (parameter.name || parameter.getType());
  });
}

/** "Extension", or "Extension::Entity". */
const getOwnerType = (scope: ExtensionScope): string =>
  [scope.eventsFunctionsExtension.getName(), getEntity(scope)?.getName()].filter(Boolean).join('::');

/**
 * Returns a list of one form or none, so that callers can spread it without a check.
 */
function getInstructionCallForm(scope: ExtensionScope, kind: 'Action' | 'Condition', name: string): string[] {
  const type = `${getOwnerType(scope)}::${name}`;
  const metadata = vn.MetadataProvider[`get${kind}Metadata`](vn.JsPlatform.get(), type);
  if (vn.MetadataProvider.isBadInstructionMetadata(metadata)) return [];
  return [`${type}(${getCallFormPlaceholders(scope, metadata).join(', ')})`];
}

/**
 * Asks for a number expression first, then for a string one, and keeps the first that is declared.
 * The empty kind yields method names such as `getBehaviorExpressionMetadata`, and "Str" yields
 * `getBehaviorStrExpressionMetadata`.
 */
function getExpressionCallForm(scope: ExtensionScope, name: string): string[] {
  const [provider, platform, ownerType] = [vn.MetadataProvider, vn.JsPlatform.get(), getOwnerType(scope)];
  const owner = scope.eventsBasedBehavior ? 'Behavior' : scope.eventsBasedObject ? 'Object' : null;
  const metadata = (['', 'Str'] as const)
    .map((kind) =>
      owner
        ? provider[`get${owner}${kind}ExpressionMetadata`](platform, ownerType, name)
        : provider[`get${kind}ExpressionMetadata`](platform, `${ownerType}::${name}`),
    )
    .find((each) => !provider.isBadExpressionMetadata(each));
  if (!metadata) return [];
  const prefix = owner ? { Behavior: 'Object.Behavior::', Object: 'Object.' }[owner] : `${ownerType}::`;
  // The object and behavior already stand before the parenthesis in the prefix, so their
  // placeholders are cut off. They are cut after the mapping, which needs the positions in the
  // full list.
  const values = getCallFormPlaceholders(scope, metadata).slice(getFixedParametersCount(scope));
  return [`${prefix}${name}(${values.join(', ')})`];
}

/** None for a lifecycle function, or while the extension isn't declared. */
export function getGeneratedCallForms(scope: ExtensionScope, eventsFunction: EventsFunction): string[] {
  const { name, getterName } = eventsFunction;
  if (isLifecycleFunctionName(scope, name)) return [];
  const type = getEventsFunctionTypeName(eventsFunction);
  switch (type) {
    case 'Action':
    case 'Condition':
      return getInstructionCallForm(scope, type, name);
    case 'ActionWithOperator': {
      // The action only writes the value. Reading goes through a separate function, shown only if
      // the container has one of that name.
      const hasGetter = getFunctionsContainer(scope).hasEventsFunctionNamed(getterName);
      const getterForms = hasGetter ? getExpressionCallForm(scope, getterName) : [];
      return [
        ...getInstructionCallForm(scope, 'Action', name),
        ...getterForms.map((form) => `read the value with ${form}`),
      ];
    }
    default:
      // A function can be declared as an expression, a condition or both. Each lookup adds its
      // form only if it finds a declaration.
      return [...getExpressionCallForm(scope, name), ...getInstructionCallForm(scope, 'Condition', name)];
  }
}

export const describeCallForms = (callForms: readonly string[]): string =>
  callForms.length > 0 ? `Call it from EventScript with: ${callForms.join(' | ')}.` : '';
