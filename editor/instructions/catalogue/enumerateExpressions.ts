import type { PlatformExtension, Project } from '@core/library';
import { getParameters } from '../parameters/parameterLookups';
import {
  type EntryScope,
  type EnumeratedExpression,
  getBehaviorScope,
  getEntries,
  getExtensionOfObjectType,
  getExtensionPrefix,
  getFreeScope,
  getFullGroupName,
  getObjectScope,
  getOfferedExtensions,
} from './CatalogueEntry';

type ExpressionsMap = ReturnType<PlatformExtension['getAllExpressions']>;
type ExpressionsMaps = [texts: ExpressionsMap, numbers: ExpressionsMap];

/** How many parameters are written before the name: `Object.Behavior::Name(...)`. */
export const getOwnerParametersCount = (scope: EntryScope): number =>
  scope.behaviorMetadata ? 2 : scope.objectMetadata ? 1 : 0;

/** Numbers are offered wherever a text is expected too: they are converted on insertion. */
const enumerateMaps = (
  expectedType: string,
  [texts, numbers]: ExpressionsMaps,
  scope: EntryScope,
  prefix = '',
): EnumeratedExpression[] =>
  [...(expectedType === 'number' ? [] : getEntries(texts)), ...getEntries(numbers)]
    .filter(([, metadata]) => metadata.isShown())
    .map(([type, metadata]) => ({
      type,
      metadata,
      displayedName: metadata.getFullName(),
      description: metadata.getDescription(),
      fullGroupName: getFullGroupName(prefix, metadata.getGroup()),
      iconFilename: metadata.getSmallIconFilename(),
      parameters: getParameters(metadata)
        .slice(getOwnerParametersCount(scope))
        .filter((parameter) => !parameter.isCodeOnly()),
      scope,
    }));

const getOfObject = (extension: PlatformExtension, type: string): ExpressionsMaps => [
  extension.getAllStrExpressionsForObject(type),
  extension.getAllExpressionsForObject(type),
];
const getOfBehavior = (extension: PlatformExtension, type: string): ExpressionsMaps => [
  extension.getAllStrExpressionsForBehavior(type),
  extension.getAllExpressionsForBehavior(type),
];

export const enumerateFreeExpressions = (expectedType: string, project: Project): EnumeratedExpression[] =>
  getOfferedExtensions(project).flatMap((extension) =>
    enumerateMaps(
      expectedType,
      [extension.getAllStrExpressions(), extension.getAllExpressions()],
      getFreeScope(extension),
      getExtensionPrefix(extension),
    ),
  );

/** The expressions of the type itself, then those common to all objects. */
export function enumerateObjectExpressions(expectedType: string, objectType: string): EnumeratedExpression[] {
  const scope = getObjectScope(getExtensionOfObjectType(objectType), objectType);
  return [...new Set([objectType, ''])].flatMap((type) =>
    enumerateMaps(expectedType, getOfObject(getExtensionOfObjectType(type), type), scope),
  );
}

export function enumerateBehaviorExpressions(expectedType: string, type: string): EnumeratedExpression[] {
  const extension = vn.MetadataProvider.getExtensionAndBehaviorMetadata(
    vn.JsPlatform.get(),
    type,
  ).getExtension();
  return enumerateMaps(expectedType, getOfBehavior(extension, type), getBehaviorScope(extension, type));
}

export function enumerateAllExpressions(expectedType: string, project: Project): EnumeratedExpression[] {
  const ofObjects: EnumeratedExpression[] = [];
  const ofBehaviors: EnumeratedExpression[] = [];
  for (const extension of getOfferedExtensions(project)) {
    const prefix = getExtensionPrefix(extension);
    for (const type of extension.getExtensionObjectsTypes().toJSArray()) {
      const scope = getObjectScope(extension, type);
      ofObjects.push(...enumerateMaps(expectedType, getOfObject(extension, type), scope, prefix));
    }
    for (const type of extension.getBehaviorsTypes().toJSArray()) {
      const scope = getBehaviorScope(extension, type);
      ofBehaviors.push(...enumerateMaps(expectedType, getOfBehavior(extension, type), scope, prefix));
    }
  }
  return [...enumerateFreeExpressions(expectedType, project), ...ofObjects, ...ofBehaviors];
}
