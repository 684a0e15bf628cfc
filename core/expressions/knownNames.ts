/* The names that are valid at a position, to suggest for a typo. */
import type { InstructionsOwner } from '../metadata/InstructionsOwner';
import { MetadataProvider } from '../metadata/MetadataProvider';
import type { VariablesContainer } from '../model/variables/VariablesContainer';
import type { CallSyntax } from '../parser/syntax';
import type { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import { JsPlatform } from '../vocabulary/JsPlatform';

/**
 * Generators are lazy, so a name is looked up only when the search asks for it, and the rest is
 * skipped once an exact match ends the search.
 */
type Names = Generator<string, void>;

/**
 * A name declared in several containers comes several times. That does no harm to the search,
 * which replaces its candidate only by a strictly closer one.
 */
export function* variablesIn(containers: readonly VariablesContainer[]): Names {
  for (const { variables } of containers) for (const { name } of variables) yield name;
}

export function* objectsAndGroups({ objects }: ProjectScopedContainers): Names {
  for (const { objects: all, groups } of objects.containers) {
    for (const { name } of all) yield name;
    for (const { name } of groups.groups) yield name;
  }
}

/** What can start a value. */
export function* valuesKnownIn(containers: ProjectScopedContainers): Names {
  yield* variablesIn(containers.variables.containers);
  yield* objectsAndGroups(containers);
}

/** The names that could replace a function's. Variables are included for users who put parentheses after one. */
export function* functionsKnownIn(
  { object, behavior }: CallSyntax,
  ownerType: string | undefined,
  containers: ProjectScopedContainers,
): Names {
  const platform = JsPlatform.get();
  const { objects } = containers;
  if (!object) {
    yield* platform.index.expressions.keys();
    yield* platform.index.strExpressions.keys();
    yield* valuesKnownIn(containers);
    // Destructuring takes the first name and closes the generator. With no object or group there
    // is none, and the next line adds nothing.
    const [anyObject] = objectsAndGroups(containers);
    // One object is enough as an example, because the search compares just the part after the last
    // dot: `angle` finds `Player.Angle`.
    if (anyObject) yield* functionsOf(MetadataProvider.getObjectMetadata(platform, ''), `${anyObject}.`);
  } else if (behavior) yield* functionsOf(MetadataProvider.getBehaviorMetadata(platform, ownerType ?? ''));
  else {
    // The order decides ties, as the first of equally close names wins: functions of the object's
    // own type come before those of the type ''.
    yield* functionsOf(MetadataProvider.getObjectMetadata(platform, ownerType ?? ''));
    yield* functionsOf(MetadataProvider.getObjectMetadata(platform, ''));
    yield* variablesIn(objects.variablesContainersOf(object.name));
    for (const name of objects.getBehaviorsOfObject(object.name, true).items) {
      const type = objects.getTypeOfBehaviorInObjectOrGroup(object.name, name, true);
      yield* functionsOf(MetadataProvider.getBehaviorMetadata(platform, type), `${name}::`);
    }
  }
}

/**
 * Hidden functions still resolve when they are called, but are left out here so that no deprecated
 * one is suggested.
 */
function* functionsOf({ expressions, strExpressions }: InstructionsOwner, prefix = ''): Names {
  for (const { items } of [expressions, strExpressions])
    for (const [name, { hidden }] of items) if (!hidden) yield prefix + name;
}
