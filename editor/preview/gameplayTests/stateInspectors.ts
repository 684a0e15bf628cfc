/** Lists the values of objects and behaviors that a test can read: what needs no parameter but its subject. */
import type { ExpressionMetadata, InstructionMetadata, Project } from '@core/library';
import { getExtensions } from '@editor/project/extensions';

export interface GameplayTestStateInspector {
  name: string;
  functionName: string;
  kind: 'boolean' | 'number' | 'string';
}

export interface GameplayTestStateInspectors {
  behaviors: Record<string, GameplayTestStateInspector[]>;
  objects: Record<string, GameplayTestStateInspector[]>;
}

/** Keeps the message that runs a test small. */
const maxInspectorsPerType = 40;

function takesOnlyItsSubject(
  metadata: InstructionMetadata | ExpressionMetadata,
  isBehavior: boolean,
): boolean {
  const list = metadata.getParameters();
  const parameters = Array.from({ length: list.getParametersCount() }, (_, index) =>
    list.getParameterAt(index),
  );
  if (
    parameters.some((parameter) => parameter.isCodeOnly() && parameter.getType() !== 'eventsFunctionContext')
  )
    return false;
  const types = parameters
    .filter((parameter) => !parameter.isCodeOnly())
    .map((parameter) => parameter.getType());
  if (types.length === 0) return true;
  if (!vn.ParameterMetadata.isObject(types[0]!)) return false;
  return isBehavior ? types.length === 2 && types[1] === 'behavior' : types.length === 1;
}

function getStateInspectorsForType(type: string, isBehavior: boolean): GameplayTestStateInspector[] {
  const inspectors = new Map<string, GameplayTestStateInspector>();
  const extensions = vn.JsPlatform.get().getAllPlatformExtensions();
  for (let index = 0; index < extensions.size(); index++) {
    const extension = extensions.at(index);
    const subject = isBehavior ? 'Behavior' : 'Object';
    for (const [kind, declarations] of [
      ['boolean', extension[`getAllConditionsFor${subject}`](type)],
      ['number', extension[`getAllExpressionsFor${subject}`](type)],
      ['string', extension[`getAllStrExpressionsFor${subject}`](type)],
    ] as const)
      for (const key of declarations.keys().toJSArray()) {
        const metadata = declarations.get(key);
        const name = key.split('::').at(-1)!;
        const functionName = metadata.getFunctionName();
        const isOffered = /^(Shared)?Property/.test(name) || !(metadata.isHidden() || metadata.isPrivate());
        if (isOffered && functionName && !inspectors.has(name) && takesOnlyItsSubject(metadata, isBehavior))
          inspectors.set(name, { name, functionName, kind });
      }
  }
  return [...inspectors.values()].slice(0, maxInspectorsPerType);
}

export function getGameplayTestStateInspectors(project: Project): GameplayTestStateInspectors {
  const containers = [project.getObjects()];
  for (let index = 0; index < project.getLayoutsCount(); index++)
    containers.push(project.getLayoutAt(index).getObjects());
  for (const extension of getExtensions(project)) {
    const customObjects = extension.getEventsBasedObjects();
    for (let index = 0; index < customObjects.getCount(); index++)
      containers.push(customObjects.getAt(index).getObjects());
  }
  const objects = containers.flatMap((container) =>
    Array.from({ length: container.getObjectsCount() }, (_, index) => container.getObjectAt(index)),
  );
  const behaviorTypes = objects.flatMap((object) =>
    object
      .getAllBehaviorNames()
      .toJSArray()
      .map((name) => object.getBehavior(name).getTypeName()),
  );
  const listByType = (types: string[], isBehavior: boolean) =>
    Object.fromEntries(
      [...new Set(types)]
        .map((type) => [type, getStateInspectorsForType(type, isBehavior)] as const)
        .filter(([, inspectors]) => inspectors.length > 0),
    );
  return {
    behaviors: listByType(behaviorTypes, true),
    objects: listByType(
      objects.map((object) => object.getType()),
      false,
    ),
  };
}
