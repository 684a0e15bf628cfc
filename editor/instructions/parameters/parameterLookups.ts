/** What a parameter field needs to know about its own declaration and about the parameters around it. */
import type {
  EventsFunction,
  EventsFunctionsContainer,
  ExpressionMetadata,
  Instruction,
  InstructionMetadata,
  ParameterMetadata,
  ParameterMetadataContainer,
} from '@core/library';
import { defaultEasingNames, isEasingNamesList } from '@core/tables/easings';
import { mapFor } from '@editor/project/mapFor';

/** A parameter of a condition or action, or an argument of an expression. */
export interface ParameterLocation {
  instructionMetadata?: InstructionMetadata;
  instruction?: Instruction;
  expressionMetadata?: ExpressionMetadata;
  /** The texts of the expression's arguments, one per declared parameter. */
  expressionArguments?: readonly string[];
  parameterIndex?: number;
}

const toArray = (parameters: ParameterMetadataContainer): ParameterMetadata[] =>
  mapFor(0, parameters.getParametersCount(), (index) => parameters.getParameterAt(index));

export const getParameters = (metadata: InstructionMetadata | ExpressionMetadata): ParameterMetadata[] =>
  toArray(metadata.getParameters());

function getValueAt({ instruction, expressionArguments }: ParameterLocation, index: number): string | null {
  if (!instruction) return expressionArguments?.[index] ?? null;
  return index >= 0 && index < instruction.getParametersCount()
    ? instruction.getParameter(index).getPlainString()
    : null;
}

/** The object that a behavior, variable, effect or point parameter refers to. */
export function getObjectParameterValueFor(location: ParameterLocation): string | null {
  const metadata = location.instruction ? location.instructionMetadata : location.expressionMetadata;
  if (!metadata || location.parameterIndex === undefined) return null;
  return getValueAt(
    location,
    vn.ParameterMetadataTools.getObjectParameterIndexFor(metadata.getParameters(), location.parameterIndex),
  );
}

function getObjectParameterMetadataFor(
  parameters: ParameterMetadataContainer,
  parameterIndex: number,
): ParameterMetadata | null {
  const index = vn.ParameterMetadataTools.getObjectParameterIndexFor(parameters, parameterIndex);
  return toArray(parameters)[index] ?? null;
}

/** The object type required by the object parameter that a parameter refers to. Empty for any type. */
export const getObjectTypeForParameter = (parameters: ParameterMetadataContainer, index: number): string =>
  getObjectParameterMetadataFor(parameters, index)?.getExtraInfo() ?? '';

export const getPreviousParameterValue = (location: ParameterLocation, distance = 1): string | null =>
  location.parameterIndex === undefined ? null : getValueAt(location, location.parameterIndex - distance);

/** Choices are declared as a JSON array in the parameter's extra information. */
export function getParameterChoices(metadata: ParameterMetadata | null | undefined): string[] {
  if (!metadata) return [];
  try {
    const choices: unknown = JSON.parse(metadata.getExtraInfo());
    if (!Array.isArray(choices)) throw new TypeError('The extra information is not an array.');
    return choices.map(String);
  } catch (error) {
    console.error(
      'The parameter seems misconfigured, as an array of choices could not be extracted - verify that your properly wrote a list of choices in JSON format. Full exception is:',
      error,
    );
    return [];
  }
}

/** A text selector that lists easings is edited and displayed as an easing. */
export const getParameterFieldType = (
  type: string,
  metadata: ParameterMetadata | null | undefined,
): string =>
  type === 'stringWithSelector' && isEasingNamesList(getParameterChoices(metadata)) ? 'easing' : type;

export function getEasingParameterChoices(metadata: ParameterMetadata | null | undefined): readonly string[] {
  const choices = metadata?.getExtraInfo() ? getParameterChoices(metadata) : [];
  return choices.length > 0 ? choices : defaultEasingNames;
}

export const getParameterHelperMarkdownText = (
  metadata: ParameterMetadata | null | undefined,
  extraText?: string | null,
): string | null => [metadata?.getLongDescription(), extraText].filter(Boolean).join('  \n') || null;

export const getParameterValueOrDefault = (value: string, metadata: ParameterMetadata): string =>
  value || (metadata.isOptional() ? metadata.getDefaultValue() : '');

/** The value parameters of a function. With `primitiveTypes`, only those of these types. */
export const getParametersForEventsWithoutObjects = (
  container: EventsFunctionsContainer,
  eventsFunction: EventsFunction,
  primitiveTypes: readonly string[],
): ParameterMetadata[] =>
  toArray(eventsFunction.getParametersForEvents(container)).filter((parameter) => {
    const type = parameter.getType();
    return (
      !parameter.isCodeOnly() &&
      !vn.ParameterMetadata.isObject(type) &&
      !vn.ParameterMetadata.isBehavior(type) &&
      (primitiveTypes.length === 0 ||
        primitiveTypes.includes(vn.ValueTypeMetadata.getPrimitiveValueType(type)))
    );
  });
