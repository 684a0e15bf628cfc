import { objectsOf, placedInstancesOf, variantsOf } from '../analysis/objectsOf';
import type { EventsBasedEntity } from '../events/extensions/EventsBasedEntity';
import type { EventsFunctionsContainer } from '../events/extensions/EventsFunctionsContainer';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { type EventsVisitor, walkProject } from '../events/walkEvents';
import { type Replacement, replaceSpans } from '../expressions/namesInText';
import type { InitialInstance } from '../model/instances/InitialInstance';
import type { vnObject } from '../model/objects/vnObject';
import { parseExpression } from '../parser/parse';
import { type Syntax, valuesIn } from '../parser/syntax';
import type { Project } from '../project/Project';

/**
 * What extensions made of events declare has a type: `Extension::Name`, and `Extension::Owner::Name` for functions
 * of behaviors and objects. Each kind goes through a function of its own, as names can be the same.
 */
export interface TypeRenaming {
  readonly object: (type: string) => string;
  readonly behavior: (type: string) => string;
  readonly function: (type: string) => string;
}

/** Renames types wherever a project names them. */
export function renameTypes(project: Project, rename: TypeRenaming): void {
  walkProject(project, typesVisitor(rename));
  renameInObjects(objectsOf(project), rename);
  for (const shared of project.layouts.flatMap(({ behaviorsSharedData }) => behaviorsSharedData))
    shared.type = rename.behavior(shared.type);
  renameInInstances(placedInstancesOf(project), rename);
  for (const extension of project.extensions) renameInDeclarations(extension, rename);
}

/**
 * Types of instructions, and free functions in expressions. These are found by how they are written, so that it
 * makes no difference whether the extension is loaded.
 */
export function typesVisitor(rename: TypeRenaming): EventsVisitor {
  return {
    event: ({ parameters }) => {
      for (const { expression } of parameters)
        expression.text = renameCalls(expression.text, rename.function);
    },
    instruction: (instruction) => {
      instruction.type = rename.function(instruction.type);
      instruction.parameters.forEach((text, index) => {
        instruction.parameters[index] = renameCalls(text, rename.function);
      });
    },
  };
}

function renameCalls(text: string, rename: (type: string) => string): string {
  if (!text.includes('::')) return text;
  const replacements: Replacement[] = [];
  const visit = (syntax: Syntax) => {
    if (syntax.kind === 'call' && !syntax.object && syntax.arguments) {
      const { name, start, end } = syntax.name;
      const written = rename(name);
      if (written !== name) replacements.push({ start, end, written });
    }
    valuesIn(syntax).forEach(visit);
  };
  visit(parseExpression(text).root);
  return replaceSpans(text, replacements);
}

function renameInObjects(objects: Iterable<vnObject>, rename: TypeRenaming): void {
  for (const { configuration, behaviors } of objects) {
    for (const behavior of behaviors) behavior.type = rename.behavior(behavior.type);
    configuration.renameTypes(rename.object);
  }
}

function renameInInstances(instances: Iterable<InitialInstance>, rename: TypeRenaming): void {
  for (const { overridings } of instances)
    for (const overriding of overridings) overriding.type = rename.behavior(overriding.type);
}

/** The types that the parameters and properties of an extension require. */
function renameInDeclarations(
  { eventsFunctions, behaviors, objects }: EventsFunctionsExtension,
  rename: TypeRenaming,
): void {
  renameInFunctions(eventsFunctions, rename);
  for (const behavior of behaviors.entities) behavior.objectType = rename.object(behavior.objectType);
  for (const entity of [...behaviors.entities, ...objects.entities]) renameInEntity(entity, rename);
}

export function renameInEntity(
  { eventsFunctions, properties }: EventsBasedEntity,
  rename: TypeRenaming,
): void {
  renameInFunctions(eventsFunctions, rename);
  for (const { type, extraInfo } of properties.properties)
    if (type === 'Behavior' && extraInfo.items[0]) extraInfo.items[0] = rename.behavior(extraInfo.items[0]);
}

function renameInFunctions({ functions }: EventsFunctionsContainer, rename: TypeRenaming): void {
  for (const { valueType } of functions.flatMap(({ parameters }) => parameters.parameters)) {
    if (valueType.isObject()) valueType.extraInfo = rename.object(valueType.extraInfo);
    if (valueType.isBehavior()) valueType.extraInfo = rename.behavior(valueType.extraInfo);
  }
}

/** The same inside one extension alone, which may be a copy of another one. */
export function renameTypesInExtension(extension: EventsFunctionsExtension, rename: TypeRenaming): void {
  for (const { objects, instances } of extension.objects.entities.flatMap(variantsOf)) {
    renameInObjects(objects.objects, rename);
    renameInInstances(instances.instances, rename);
  }
  renameInDeclarations(extension, rename);
}
