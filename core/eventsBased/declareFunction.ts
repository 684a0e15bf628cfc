import { EventsFunction } from '../events/extensions/EventsFunction';
import type { EventsFunctionsContainer } from '../events/extensions/EventsFunctionsContainer';
import type { CodeExtraInformation } from '../metadata/CodeExtraInformation';
import type { ExpressionMetadata } from '../metadata/ExpressionMetadata';
import { InstructionMetadata } from '../metadata/InstructionMetadata';
import type { InstructionsOwner } from '../metadata/InstructionsOwner';
import { MultipleInstructionMetadata } from '../metadata/MultipleInstructionMetadata';
import { ParameterOptions } from '../metadata/ParameterOptions';

interface Place {
  readonly owner: InstructionsOwner;
  /** The functions among which the getter of an action with operator is found. */
  readonly functions: EventsFunctionsContainer;
  readonly icon: string;
  /** The identifier of a function of the container in generated code. */
  readonly callOf: (eventsFunction: EventsFunction) => string;
}

export type FunctionMetadata = InstructionMetadata | ExpressionMetadata | MultipleInstructionMetadata;

/**
 * Declares a function as what it is: an action, a condition, an expression, or the last two at once. Its parameters
 * come first, as the function has them, so that the indexes in sentences match; then the operator and the value of
 * those that have one; at the end the caller's context.
 */
export function declareFunction(eventsFunction: EventsFunction, place: Place): FunctionMetadata {
  const { functionType } = eventsFunction;
  if (functionType === EventsFunction.ActionWithOperator)
    return declareActionWithOperator(eventsFunction, place);
  const metadata = addMetadata(eventsFunction, place);
  if (metadata instanceof MultipleInstructionMetadata) {
    const { expression, condition } = metadata;
    if (expression) complete(expression, eventsFunction, eventsFunction, place);
    complete(condition, eventsFunction, eventsFunction, place);
    return metadata;
  }
  return complete(metadata, eventsFunction, eventsFunction, place);
}

function addMetadata(eventsFunction: EventsFunction, place: Place): FunctionMetadata {
  const { owner } = place;
  const { name, description, sentence, functionType } = eventsFunction;
  const [fullName, group, icon] = [eventsFunction.fullName || name, groupOf(eventsFunction), place.icon];
  if (functionType === EventsFunction.Action)
    return owner.addScopedAction(name, fullName, description, sentence, group, icon);
  if (functionType === EventsFunction.Condition)
    return owner.addScopedCondition(name, fullName, description, sentence, group, icon);
  const type = eventsFunction.expressionType.isNumber() ? 'number' : 'string';
  if (functionType === EventsFunction.ExpressionAndCondition)
    return owner.addExpressionAndCondition(type, name, fullName, description, sentence, group, icon);
  return type === 'number'
    ? owner.addExpression(name, fullName, description, group, icon)
    : owner.addStrExpression(name, fullName, description, group, icon);
}

/** Changes what its getter returns, and so is named after it. Without one, it calls nothing. */
function declareActionWithOperator(eventsFunction: EventsFunction, place: Place): InstructionMetadata {
  const { name, getterName } = eventsFunction;
  const found = place.functions.functions.find((candidate) => candidate.name === getterName);
  const getter = found ?? new EventsFunction();
  const action = place.owner
    .addScopedAction(
      name,
      getter.fullName || getter.name || name,
      getter.description,
      getter.sentence,
      groupOf(eventsFunction),
      place.icon,
    )
    .setDescriptionFrame('Change <value>.');
  complete(action, eventsFunction, getter, place);
  return found ? action.setGetter(place.callOf(found)) : action.setFunctionName('').setAsyncFunctionName('');
}

/** Copies a function's metadata. An action with operator takes the parameters of its getter. */
function complete<Metadata extends InstructionMetadata | ExpressionMetadata>(
  metadata: Metadata,
  eventsFunction: EventsFunction,
  parametersFrom: EventsFunction,
  place: Place,
): Metadata {
  const isFree = place.functions.ownParametersCount === 0;
  if (isFree) metadata.addCodeOnlyParameter('currentScene');
  for (const [index, parameter] of parametersFrom.parameters.parameters.entries()) {
    const copy = metadata.parameters.addNewParameter('');
    copy.load(parameter.save());
    // Fields are labelled with it.
    copy.description ||= parameter.name;
    if (index === 0 && !isFree) metadata.getParameter(0).setType('object');
  }
  addOperator(metadata, eventsFunction, parametersFrom);
  metadata.addCodeOnlyParameter('eventsFunctionContext');

  const call = place.callOf(eventsFunction);
  if (eventsFunction.isAsyncAction()) metadata.setAsyncFunctionName(call);
  else metadata.setFunctionName(call);
  metadata
    .setPrivate(eventsFunction.private)
    .setHidden(eventsFunction.deprecated)
    .setHelpPath(eventsFunction.helpUrl);
  metadata.deprecationMessage = eventsFunction.deprecationMessage;
  return metadata;
}

function addOperator(
  metadata: CodeExtraInformation,
  { functionType }: EventsFunction,
  getter: EventsFunction,
): void {
  if (!(metadata instanceof InstructionMetadata)) return;
  const { type, extraInfo } = getter.expressionType;
  const valueType = type === 'expression' ? 'number' : type;
  const options = ParameterOptions.makeNewOptions().setTypeExtraInfo(extraInfo);
  if (functionType === EventsFunction.ActionWithOperator)
    metadata.useStandardOperatorParameters(valueType, options);
  if (functionType === EventsFunction.ExpressionAndCondition)
    metadata.useStandardRelationalOperatorParameters(valueType, options);
}

/** Functions are grouped by folders. */
const groupOf = ({ group }: EventsFunction) => group.split('/').join(' ❯ ');
