/** How instructions and expressions are written, for the documentation and for the compiler's diagnostics. */
import type { ExpressionMetadata, InstructionMetadata, ParameterMetadata } from '@core/library';
import { keys } from '@core/tables/keys';
import { mouseButtons } from '@core/tables/mouseButtons';
import { assignmentOperatorsOf, relationalOperatorsOf } from '@core/tables/operators';
import { familyOf, resourceKindOf } from '@core/tables/valueTypes';

/** The conditions that have a syntax of their own. */
export const logicConditionTypes = {
  once: 'BuiltinCommonInstructions::Once',
  or: 'BuiltinCommonInstructions::Or',
  and: 'BuiltinCommonInstructions::And',
  not: 'BuiltinCommonInstructions::Not',
} as const;

/** The bare words that a parameter takes, if it takes only those. */
export function getParameterWords({ valueType: { type, extraInfo } }: ParameterMetadata) {
  if (type === 'operator') return assignmentOperatorsOf(extraInfo) as readonly string[];
  if (type === 'relationalOperator') return relationalOperatorsOf(extraInfo) as readonly string[];
  if (type === 'key') return keys.map(({ name }) => name);
  if (type === 'yesorno') return ['yes', 'no'];
  return type === 'trueorfalse' ? ['True', 'False'] : undefined;
}

/** The texts that a parameter takes, if they are the same in every project. */
export function getParameterChoices({ valueType: { type, extraInfo } }: ParameterMetadata) {
  if (type === 'keyboardKey') return keys.map(({ name }) => name);
  if (type === 'mouseButton') return mouseButtons as readonly string[];
  if (type !== 'stringWithSelector') return undefined;
  try {
    const choices: unknown = JSON.parse(extraInfo);
    return Array.isArray(choices) && choices.length > 0 ? choices.map(String) : undefined;
  } catch {
    // Extensions are free to declare anything here.
    return undefined;
  }
}

const kindsByType: Record<string, string> = {
  color: 'text such as "255;128;0"',
  layer: 'text, "" for the base layer',
  keyboardKey: 'text such as "Left", "Space", "A", "1", "Escape"',
  easing: 'text such as "linear", "easeOutQuad", "easeInOutSine"',
  forceMultiplier: '0 for this frame, 1 for good',
  objectvar: 'variable of the object',
};

function describeParameterKind(parameter: ParameterMetadata): string {
  const { type, extraInfo } = parameter.valueType;
  if (Object.hasOwn(kindsByType, type)) return kindsByType[type]!;
  const values = getParameterWords(parameter) ?? getParameterChoices(parameter)?.map((text) => `"${text}"`);
  if (values) return `one of ${values.join(' ')}`;
  if (type === 'behavior') {
    const { defaultName } = vn.MetadataProvider.getBehaviorMetadata(vn.JsPlatform.get(), extraInfo);
    return defaultName ? `its name on the object, usually ${defaultName}` : 'its name on the object';
  }
  const family = familyOf(type);
  if (family === 'object') return extraInfo ? `${extraInfo} object` : 'object';
  if (family === 'resource') return `name of a resource of kind ${resourceKindOf(type)}`;
  return family === 'string' ? 'text' : (family ?? type);
}

/** The parameters that EventScript writes. */
export const getWrittenParameters = ({ parameters }: InstructionMetadata | ExpressionMetadata) =>
  parameters.parameters.filter(({ codeOnly }) => !codeOnly);

export const getParameterLabel = (parameter: ParameterMetadata): string =>
  parameter.getDescription() || parameter.name || parameter.getType();

function formatParameter(parameter: ParameterMetadata): string {
  const { optional, defaultValue } = parameter.valueType;
  const [label, kind] = [getParameterLabel(parameter), describeParameterKind(parameter)];
  const rest = optional ? `; optional${defaultValue && `, default ${defaultValue}`}` : '';
  return `{${label.toLowerCase() === kind ? '' : `${label}: `}${kind}${rest}}`;
}

/** `skipped` leaves out the object and the behavior, which stand before the name of an expression. */
export const formatSignature = (metadata: InstructionMetadata | ExpressionMetadata, skipped = 0): string =>
  `${metadata.name}(${getWrittenParameters(metadata).slice(skipped).map(formatParameter).join(', ')})`;
