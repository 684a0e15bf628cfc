import { objectsOf } from '../analysis/objectsOf';
import { BoundObject } from '../binding/BoundObject';
import { SetString, Vector, VectorString } from '../binding/collections';
import type { EventsBasedBehavior } from '../events/extensions/EventsBasedBehavior';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { MetadataProvider } from '../metadata/MetadataProvider';
import type { Behavior } from '../model/behaviors/Behavior';
import type { vnObject } from '../model/objects/vnObject';
import type { Project } from '../project/Project';
import { JsPlatform } from '../vocabulary/JsPlatform';

/*
 * A behavior can need others on the same object. It has a property for each, of the type "behavior", whose value is
 * the name of the one that it works with.
 */

interface Requirement {
  readonly property: string;
  readonly type: string;
  /** The name of the behavior that fulfils the requirement. */
  readonly chosen: string;
}

const requirementsOf = (behavior: Behavior): Requirement[] =>
  [...behavior.getProperties().items.values()]
    .filter(({ type }) => type.toLowerCase() === 'behavior')
    .map(({ name, value, extraInfo }) => ({ property: name, type: extraInfo.items[0] ?? '', chosen: value }));

const isMet = (object: vnObject, { type, chosen }: Requirement): boolean =>
  object.behaviors.some((behavior) => behavior.name === chosen && behavior.type === type);

export const getBehaviorsWithType = (object: vnObject, behaviorType: string): VectorString =>
  new VectorString(object.behaviors.filter(({ type }) => type === behaviorType).map(({ name }) => name));

// --- Adding

export function addBehaviorAndRequiredBehaviors(
  project: Project,
  object: vnObject,
  behaviorType: string,
  behaviorName: string,
): void {
  if (object.hasBehaviorNamed(behaviorName)) return;
  object.addNewBehavior(project, behaviorType, behaviorName);
  addRequiredBehaviorsFor(project, object, behaviorName);
}

/** Chooses the behaviors that one needs among those of the object, and adds those that are missing. */
export function addRequiredBehaviorsFor(project: Project, object: vnObject, behaviorName: string): void {
  const behavior = object.behaviors.find(({ name }) => name === behaviorName);
  for (const requirement of behavior ? requirementsOf(behavior) : []) {
    if (isMet(object, requirement)) continue;
    const { property, type } = requirement;
    const present = object.behaviors.find((candidate) => candidate.type === type)?.name;
    const name = present ?? (canBeAdded(type) ? freeNameFor(object, type) : undefined);
    if (name === undefined) continue;
    behavior?.updateProperty(property, name);
    if (present === undefined) addBehaviorAndRequiredBehaviors(project, object, type, name);
  }
}

/** Where a behavior needs one that isn't there, but the object has another one of that type, it takes this. */
export function chooseRequiredBehaviors(object: vnObject): void {
  for (const behavior of object.behaviors)
    for (const requirement of requirementsOf(behavior)) {
      const present = object.behaviors.find(({ type }) => type === requirement.type);
      if (present && !isMet(object, requirement)) behavior.updateProperty(requirement.property, present.name);
    }
}

/** Hidden behaviors are capabilities of the object's type, and can't be added. */
function canBeAdded(type: string): boolean {
  return type !== '' && !MetadataProvider.getBehaviorMetadata(JsPlatform.get(), type).hidden;
}

function freeNameFor(object: vnObject, type: string): string {
  const { defaultName } = MetadataProvider.getBehaviorMetadata(JsPlatform.get(), type);
  const name = defaultName || (type.split('::').at(-1) ?? type);
  let number = 2;
  let free = name;
  while (object.hasBehaviorNamed(free)) free = `${name}${number++}`;
  return free;
}

// --- Removing

/** The behaviors that depend on one, transitively. */
export function findDependentBehaviorNames(
  _project: Project,
  object: vnObject,
  behaviorName: string,
): VectorString {
  const names = new Set([behaviorName]);
  // The set grows during the iteration.
  for (const needed of names)
    for (const behavior of object.behaviors)
      if (requirementsOf(behavior).some(({ chosen }) => chosen === needed)) names.add(behavior.name);
  names.delete(behaviorName);
  return new VectorString([...names]);
}

// --- Checking

export class InvalidRequiredBehaviorProperty extends BoundObject {
  constructor(
    private readonly object: vnObject,
    private readonly behavior: Behavior,
    private readonly requirement: Requirement,
  ) {
    super();
  }
  getSourceObject(): vnObject {
    return this.object;
  }
  getSourceBehaviorContent(): Behavior {
    return this.behavior;
  }
  getSourcePropertyName(): string {
    return this.requirement.property;
  }
  getExpectedBehaviorTypeName(): string {
    return this.requirement.type;
  }
}

export function findInvalidRequiredBehaviorProperties(
  project: Project,
): Vector<InvalidRequiredBehaviorProperty> {
  const invalid: InvalidRequiredBehaviorProperty[] = [];
  /** Types that need no other, as most: each preview looks at all objects. */
  const independent = new Set<string>();
  for (const object of objectsOf(project))
    for (const behavior of object.behaviors) {
      if (independent.has(behavior.type)) continue;
      const requirements = requirementsOf(behavior);
      if (requirements.length === 0) independent.add(behavior.type);
      for (const requirement of requirements)
        if (!isMet(object, requirement))
          invalid.push(new InvalidRequiredBehaviorProperty(object, behavior, requirement));
    }
  return new Vector(invalid);
}

/** A behavior made of events can need more than before. */
export function fixInvalidRequiredBehaviorProperties(project: Project): void {
  for (const problem of findInvalidRequiredBehaviorProperties(project).items)
    addRequiredBehaviorsFor(project, problem.getSourceObject(), problem.getSourceBehaviorContent().name);
}

export function getAllObjectTypesUsingEventsBasedBehavior(
  project: Project,
  extension: EventsFunctionsExtension,
  behavior: EventsBasedBehavior,
): SetString {
  const behaviorType = `${extension.name}::${behavior.name}`;
  const types = new Set<string>();
  for (const { type, behaviors } of objectsOf(project))
    if (behaviors.some((candidate) => candidate.type === behaviorType)) types.add(type);
  return new SetString(types);
}

export function updateBehaviorsSharedData(project: Project): void {
  for (const layout of project.layouts) layout.updateBehaviorsSharedData(project);
}
