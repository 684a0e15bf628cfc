/*
 * Brings placed instances and events in line with the current behaviors of one object.
 * followBehaviors does the work for both entry points: it settles the object's own required
 * behaviors first, then its instances, then the events in which the name means this object. In
 * expressions, nameFor picks the replacement; instructions are left to BehaviorParameterFiller.
 */
import { walkProject } from '../events/walkEvents';
import { BehaviorParameterFiller } from '../expressions/instructions/BehaviorParameterFiller';
import { findInstructionMetadata } from '../expressions/instructions/findInstructionMetadata';
import type { NameUse } from '../expressions/names';
import { renameInText } from '../expressions/namesInText';
import { MetadataProvider } from '../metadata/MetadataProvider';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import type { vnObject } from '../model/objects/vnObject';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import { JsPlatform } from '../vocabulary/JsPlatform';
import { placesNaming } from './objectPlaces';
import { chooseRequiredBehaviors } from './requiredBehaviors';

/*
 * After an object's behaviors have changed: fills empty behavior parameters, and replaces references to a missing
 * behavior with a compatible one. Events thereby also follow a renamed behavior, as do instance overrides and the
 * behaviors that require it.
 */

export const behaviorsAddedToGlobalObject = (project: Project, objectName: string): void =>
  followBehaviors(project, project.objects, objectName);

export const behaviorsAddedToObjectInScene = (
  project: Project,
  { objects }: Layout,
  objectName: string,
): void => followBehaviors(project, objects, objectName);

function followBehaviors(project: Project, container: ObjectsContainer, objectName: string): void {
  const object = container.findObject(objectName);
  // An unknown object name changes nothing.
  if (!object) return;
  chooseRequiredBehaviors(object);
  for (const { instances } of placesNaming(project, container, objectName))
    for (const instance of instances.flatMap((all) => all.instances))
      if (instance.objectName === objectName) instance.followBehaviorsOf(object);
  const platform = JsPlatform.get();
  walkProject(project, {
    // The same name can be declared in more than one container. For the global Bird, events of a
    // scene that declares its own Bird are skipped.
    sheet: (_events, { containers }) => containers.objects.findDeclaring(objectName) === container,
    instruction: (instruction, _isCondition, scope) => {
      const metadata = findInstructionMetadata(instruction.type);
      if (metadata && instruction.parameters.includes(objectName))
        BehaviorParameterFiller.fillBehaviorParameters(platform, scope.containers, metadata, instruction);
    },
    // Cheap test first: text without the object name and a dot is returned as it is.
    parameter: (text, at, scope) =>
      text.includes(`${objectName}.`) ? renameInText(text, at, scope, (use) => nameFor(use, object)) : text,
  });
}

function nameFor(use: NameUse, object: vnObject): string {
  const { name } = use;
  // Anything but a call on a missing behavior of exactly this object keeps its name, so calls on a
  // group are not changed.
  if (use.kind !== 'behavior' || !use.call || use.objectName !== object.name || object.hasBehaviorNamed(name))
    return name;
  const functionName = use.call.name.name;
  // Takes the first behavior, in the object's order, that offers the called function as an
  // expression of either sort; if none does, the old name stays.
  const capable = object.behaviors.find(({ type }) => {
    const { expressions, strExpressions } = MetadataProvider.getBehaviorMetadata(JsPlatform.get(), type);
    return expressions.has(functionName) || strExpressions.has(functionName);
  });
  return capable?.name ?? name;
}
