import type { InstructionMetadata, ObjectsContainersList, PlatformExtension, Project } from '@core/library';
import { mapFor } from '@editor/project/mapFor';
import { getParameters } from '../parameters/parameterLookups';
import {
  type EntryScope,
  type EnumeratedInstruction,
  getAllExtensions,
  getBehaviorScope,
  getEntries,
  getExtensionOfObjectType,
  getExtensionPrefix,
  getFreeScope,
  getFullGroupName,
  getObjectScope,
  getOfferedExtensions,
  getSwitchableTypeIdentifier,
} from './CatalogueEntry';

const maxDescriptionLength = 140;

/** They take an object first, but users look for them among the free instructions. */
const freeInstructionsKeptWithObjectParameter = new Map([
  ['BuiltinObject', ['Create', 'CreateByName']],
  ['BuiltinCamera', ['CentreCamera']],
  ['Scene3D', ['Scene3D::TurnCameraTowardObject']],
]);

type InstructionsMap = ReturnType<PlatformExtension['getAllActions']>;

const getOwn = (extension: PlatformExtension, isCondition: boolean) =>
  isCondition ? extension.getAllConditions() : extension.getAllActions();
const getOfObject = (extension: PlatformExtension, type: string, isCondition: boolean) =>
  isCondition ? extension.getAllConditionsForObject(type) : extension.getAllActionsForObject(type);
const getOfBehavior = (extension: PlatformExtension, type: string, isCondition: boolean) =>
  isCondition ? extension.getAllConditionsForBehavior(type) : extension.getAllActionsForBehavior(type);

function shorten(description: string): string {
  const cut = description.indexOf(' ', maxDescriptionLength);
  return cut < 0 ? description : description.slice(0, cut);
}

const enumerateMap = (map: InstructionsMap, scope: EntryScope, prefix = ''): EnumeratedInstruction[] =>
  getEntries(map)
    .filter(([type, metadata]) => !metadata.isHidden() && getSwitchableTypeIdentifier(type) === type)
    .map(([type, metadata]) => ({
      type,
      metadata,
      iconFilename: metadata.getIconFilename(),
      displayedName: metadata.getFullName(),
      description: shorten(metadata.getDescription()),
      fullGroupName: getFullGroupName(prefix, metadata.getGroup()),
      scope,
    }));

interface Subject {
  /** Empty for any object. */
  objectType: string;
  /** The types of the behavior parameters that directly follow the object. Empty texts stand for any behavior. */
  behaviorTypes: string[];
}

/** What an instruction acts on, when the first parameter that users see is an object. */
function getSubject(metadata: InstructionMetadata): Subject | null {
  const parameters = getParameters(metadata);
  const start = parameters.findIndex((parameter) => !parameter.isCodeOnly());
  const first = parameters[start];
  if (!first || !vn.ParameterMetadata.isObject(first.getType())) return null;
  const behaviorTypes: string[] = [];
  for (const parameter of parameters.slice(start + 1)) {
    if (!vn.ParameterMetadata.isBehavior(parameter.getType())) break;
    behaviorTypes.push(parameter.getExtraInfo());
  }
  return { objectType: first.getExtraInfo(), behaviorTypes };
}

/** Walks every map of every extension: call it once per screen, not per keystroke. */
export const enumerateAllInstructions = (isCondition: boolean, project: Project): EnumeratedInstruction[] =>
  getOfferedExtensions(project).flatMap((extension) => {
    const prefix = getExtensionPrefix(extension);
    return [
      ...enumerateMap(getOwn(extension, isCondition), getFreeScope(extension), prefix),
      ...extension
        .getExtensionObjectsTypes()
        .toJSArray()
        .flatMap((type) =>
          enumerateMap(getOfObject(extension, type, isCondition), getObjectScope(extension, type), prefix),
        ),
      ...extension
        .getBehaviorsTypes()
        .toJSArray()
        .flatMap((type) =>
          enumerateMap(
            getOfBehavior(extension, type, isCondition),
            getBehaviorScope(extension, type),
            prefix,
          ),
        ),
    ];
  });

/** The conditions or actions that don't act on an object. */
export const enumerateFreeInstructions = (isCondition: boolean, project: Project): EnumeratedInstruction[] =>
  getOfferedExtensions(project).flatMap((extension) => {
    const prefix = getExtensionPrefix(extension);
    const kept = freeInstructionsKeptWithObjectParameter.get(extension.getName());
    return enumerateMap(getOwn(extension, isCondition), getFreeScope(extension), prefix).flatMap((entry) => {
      if (!getSubject(entry.metadata)) return entry;
      return kept?.includes(entry.type) ? { ...entry, fullGroupName: prefix } : [];
    });
  });

/** The conditions or actions of an object or group: those of its behaviors first, then its own. */
export function enumerateObjectInstructions(
  isCondition: boolean,
  objects: ObjectsContainersList,
  objectName: string,
  project: Project,
): EnumeratedInstruction[] {
  const objectType = objects.getTypeOfObject(objectName);
  const behaviorTypes = new Set(
    objects
      .getBehaviorsOfObject(objectName, true)
      .toJSArray()
      .map((name) => objects.getTypeOfBehaviorInObjectOrGroup(objectName, name, true)),
  );
  const suits = (subject: Subject | null) =>
    subject !== null &&
    (!objectType || !subject.objectType || subject.objectType === objectType) &&
    subject.behaviorTypes.every((type) => !type || behaviorTypes.has(type));
  const freeOnObjects = getOfferedExtensions(project)
    .flatMap((extension) => enumerateMap(getOwn(extension, isCondition), getFreeScope(extension)))
    .map((entry) => ({ entry, subject: getSubject(entry.metadata) }));

  const ofBehaviors = getAllExtensions().flatMap((extension) =>
    extension
      .getBehaviorsTypes()
      .toJSArray()
      .filter((type) => behaviorTypes.has(type))
      .map((type) => {
        const scope = getBehaviorScope(extension, type);
        return [
          ...enumerateMap(getOfBehavior(extension, type, isCondition), scope).filter(
            ({ metadata }) => !objectType || suits(getSubject(metadata)),
          ),
          ...freeOnObjects
            .filter(({ subject }) => subject?.behaviorTypes[0] === type)
            .map(({ entry }) => ({ ...entry, scope })),
        ];
      }),
  );

  const extension = getExtensionOfObjectType(objectType);
  const scope = getObjectScope(extension, objectType);
  const entries = [
    ...ofBehaviors.reverse().flat(),
    ...enumerateMap(getOfObject(extension, objectType, isCondition), scope),
    ...freeOnObjects
      .filter(({ subject }) => suits(subject))
      .map(({ entry }) => ({ ...entry, scope: { ...entry.scope, objectMetadata: scope.objectMetadata } })),
    ...enumerateMap(getOfObject(getExtensionOfObjectType(''), '', isCondition), scope),
  ];

  // Creating "by name" picks among the members of a group.
  const seen = new Set(objects.hasObjectNamed(objectName) ? ['CreateByName'] : []);
  return entries
    .filter(({ type }) => !seen.has(type) && seen.add(type))
    .sort((a, b) => Number(a.fullGroupName !== '') - Number(b.fullGroupName !== ''));
}

/** Returns a function that tells whether any object in scope can do what an instruction does. */
export function makeUsableCheck(objects: ObjectsContainersList): (entry: EnumeratedInstruction) => boolean {
  const all = mapFor(0, objects.getObjectsContainersCount(), (index) =>
    objects.getObjectsContainer(index),
  ).flatMap((container) => container.objects);
  const objectTypes = new Set(all.map((object) => object.getType()));
  const behaviorTypes = new Set(
    all.flatMap(({ behaviors }) => behaviors.map((behavior) => behavior.getTypeName())),
  );
  return ({ metadata }) => {
    const { objectType = '', behaviorTypes: needed = [] } = getSubject(metadata) ?? {};
    return (
      (!objectType || objectTypes.has(objectType)) && needed.every((type) => !type || behaviorTypes.has(type))
    );
  };
}

/** Returns the index of the object that an instruction acts on, or -1. */
export function getObjectParameterIndex(metadata: InstructionMetadata): number {
  const [first = '', second = ''] = getParameters(metadata).map((parameter) => parameter.getType());
  if (vn.ParameterMetadata.isObject(first)) return 0;
  const isContext = first === 'objectsContext' || first === 'currentScene';
  return isContext && vn.ParameterMetadata.isObject(second) ? 1 : -1;
}
