import type { ExpressionCompletionDescription as Description } from '@core/library';
import { getNamedEasingNames, getScopeNamedEasings, mergeNameLists } from '@editor/project/namedEasings';
import type { ProjectScopedContainersAccessor as Accessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { toStringLiteral } from '@editor/project/stringLiterals';
import type { EnumeratedExpression } from '../../catalogue/CatalogueEntry';
import {
  enumerateBehaviorExpressions,
  enumerateFreeExpressions,
  enumerateObjectExpressions,
} from '../../catalogue/enumerateExpressions';
import { filterInstructionsForScope } from '../../catalogue/filterInstructionsForScope';
import {
  getAnimationNames,
  getExternalLayoutNames,
  getFunctionParameterNames,
  getLayerNames,
  getPointNames,
  getSceneNames,
} from '../../parameters/internal/elementNames';
import { getEasingParameterChoices, getParameterChoices } from '../../parameters/parameterLookups';
import type { ExpressionAutocompletion } from '../ExpressionAutocompletion';

/** Offered so that users discover the syntax. */
const sampleCurve = 'cubic-bezier(0.25, 0.1, 0.25, 1)';

const contains = (text: string, prefix: string) => text.toLowerCase().includes(prefix.toLowerCase());

const getRange = (description: Description) => ({
  start: description.getReplacementStartPosition(),
  end: description.getReplacementEndPosition(),
});

function getBehaviors(accessor: Accessor, objectName: string) {
  const objects = accessor.get().getObjectsContainersList();
  return objects
    .getBehaviorsOfObject(objectName, true)
    .toJSArray()
    .map((name) => ({ name, type: objects.getTypeOfBehaviorInObjectOrGroup(objectName, name, true) }));
}

/** Keeps the names that contain the prefix: first those that start with it, the shortest leading. */
function filterExpressionsByPrefix(expressions: EnumeratedExpression[], prefix: string) {
  const wanted = prefix.toLowerCase();
  const getRank = ({ type }: EnumeratedExpression) =>
    type.toLowerCase().startsWith(wanted) ? type.length : Number.MAX_SAFE_INTEGER;
  if (!wanted) return expressions;
  return expressions.filter(({ type }) => contains(type, wanted)).sort((a, b) => getRank(a) - getRank(b));
}

function getExpressionCompletions(accessor: Accessor, description: Description): ExpressionAutocompletion[] {
  const scope = accessor.getScope();
  const [type, objectName, behaviorName] = [
    description.getType(),
    description.getObjectName(),
    description.getBehaviorName(),
  ];
  const complete = (expressions: EnumeratedExpression[], namespace = '') =>
    filterInstructionsForScope(filterExpressionsByPrefix(expressions, description.getPrefix()), scope).map(
      (expression): ExpressionAutocompletion => ({
        kind: 'Expression',
        completion: namespace + expression.type,
        suffix: '()',
        range: getRange(description),
        expression,
        shouldConvertToString: type === 'string' && expression.metadata.getReturnType() === 'number',
      }),
    );

  if (!objectName) return complete(enumerateFreeExpressions(type, scope.project));
  const behaviors = getBehaviors(accessor, objectName);
  if (behaviorName)
    return behaviors
      .filter(({ name }) => name === behaviorName)
      .flatMap((behavior) => complete(enumerateBehaviorExpressions(type, behavior.type)));
  const objectType = accessor.get().getObjectsContainersList().getTypeOfObject(objectName);
  return [
    ...complete(enumerateObjectExpressions(type, objectType)),
    ...behaviors.flatMap((behavior) =>
      complete(
        enumerateBehaviorExpressions(type, behavior.type),
        behavior.name + vn.PlatformExtension.getNamespaceSeparator(),
      ),
    ),
  ];
}

/** The names that a typed parameter accepts, for the types where they are known. */
function getAcceptedNames(accessor: Accessor, description: Description): readonly string[] {
  const scope = accessor.getScope();
  const parameter = description.getParameterMetadata();
  switch (description.getType()) {
    case 'layer':
      return getLayerNames(scope);
    case 'sceneName':
      return getSceneNames(scope);
    case 'externalLayoutName':
      return getExternalLayoutNames(scope);
    case 'stringWithSelector':
    case 'numberWithChoices':
      return getParameterChoices(parameter);
    case 'easing': {
      const namedEasings = getNamedEasingNames(getScopeNamedEasings(accessor));
      return [...mergeNameLists(getEasingParameterChoices(parameter), namedEasings), sampleCurve];
    }
    case 'objectPointName':
      return getPointNames(accessor, description.getObjectName());
    case 'objectAnimationName':
      return getAnimationNames(accessor, description.getObjectName());
    case 'functionParameterName':
      return getFunctionParameterNames(scope, parameter.getExtraInfo());
    default:
      return [];
  }
}

const getAutocompletionsForText = (
  accessor: Accessor,
  description: Description,
): ExpressionAutocompletion[] =>
  getAcceptedNames(accessor, description)
    .filter((name) => contains(name, description.getPrefix()))
    .sort()
    .map((name) => ({
      kind: 'Text',
      completion: description.getType() === 'numberWithChoices' ? name : toStringLiteral(name),
      suffix: description.isLastParameter() ? undefined : ', ',
      range: getRange(description),
    }));

function getAutocompletions(accessor: Accessor, description: Description): ExpressionAutocompletion[] {
  const kinds = vn.ExpressionCompletionDescription;
  const type = description.getType();
  const text = { completion: description.getCompletion(), range: getRange(description) };
  switch (description.getCompletionKind()) {
    case kinds.ExpressionWithPrefix:
      return getExpressionCompletions(accessor, description);
    case kinds.TextWithPrefix:
      return getAutocompletionsForText(accessor, description);
    case kinds.BehaviorWithPrefix:
      return getBehaviors(accessor, description.getObjectName())
        .filter(({ name }) => contains(name, description.getPrefix()))
        .map(({ name, type }) => ({
          ...text,
          kind: 'Behavior',
          completion: name,
          suffix: '::',
          behaviorType: type,
        }));
    case kinds.Object: {
      const objectConfiguration = description.hasObjectConfiguration()
        ? description.getObjectConfiguration()
        : null;
      const suffix = vn.ParameterMetadata.isObject(type) ? undefined : '.';
      return [{ ...text, kind: 'Object', suffix, objectConfiguration }];
    }
    case kinds.Variable: {
      const [variableType, variableScope] = [description.getVariableType(), description.getVariableScope()];
      return [{ ...text, kind: 'Variable', variableType, variableScope }];
    }
    case kinds.Property:
      return [
        { ...text, kind: 'Property', valueType: vn.ValueTypeMetadata.convertPropertyTypeToValueType(type) },
      ];
    case kinds.Parameter:
      return [{ ...text, kind: 'Parameter', valueType: type }];
    default:
      return [];
  }
}

/** What is called or starts like the typed name leads, whatever its kind. The accepted texts come before all. */
function rankAutocompletion({ kind, completion }: ExpressionAutocompletion, typed: string): number {
  const name = completion.toLowerCase();
  if (kind === 'Text') return 0;
  if (name === typed) return 1;
  return name.startsWith(typed) ? 2 : 3;
}

/** A name that is already typed in full (an exact description) needs no completion. */
export function getAutocompletionsFromDescriptions(
  accessor: Accessor,
  descriptions: readonly Description[],
): ExpressionAutocompletion[] {
  const prefixes = descriptions.map((description) => description.getPrefix().toLowerCase());
  const typed = prefixes.find((prefix) => prefix !== '') ?? '';
  return descriptions
    .flatMap((description) => (description.isExact() ? [] : getAutocompletions(accessor, description)))
    .sort((one, other) => rankAutocompletion(one, typed) - rankAutocompletion(other, typed));
}
