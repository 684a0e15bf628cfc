import type { vnObject } from '../../model/objects/vnObject';
import type { VariablesContainer } from '../../model/variables/VariablesContainer';
import type { Project } from '../../project/Project';
import type { JsonRecord } from '../../serialization/json';
import type { EventsBasedObject } from './EventsBasedObject';
import type { EventsBasedObjectVariant } from './EventsBasedObjectVariant';

type PartFilter = (part: vnObject | VariablesContainer) => boolean;

/**
 * Keeps the variants of a custom object in sync with its default one: events are written for that, so all must have the
 * same children, with the same behaviors, variables and effects. The values are each variant's own.
 */
export class EventsBasedObjectVariantHelper {
  /** The variants keep what they have for the parts that are still being edited. */
  static complyVariantsToEventsBasedObject(
    project: Project,
    object: EventsBasedObject,
    isBeingEdited: PartFilter = () => false,
  ): void {
    for (const variant of object.variants.variants)
      comply(variant, object.defaultVariant, project, isBeingEdited);
    for (const { objects, instances } of [object.defaultVariant, ...object.variants.variants])
      for (const instance of instances.instances) {
        const child = objects.findObject(instance.objectName);
        if (child && !isBeingEdited(child)) instance.followBehaviorsOf(child);
      }
  }
}

function comply(
  variant: EventsBasedObjectVariant,
  model: EventsBasedObjectVariant,
  project: Project,
  isBeingEdited: PartFilter,
): void {
  const { objects } = variant;
  for (const { name, type } of [...objects.objects])
    if (!model.objects.objects.some((wanted) => wanted.name === name && wanted.type === type))
      objects.removeObject(name);

  model.objects.objects.forEach((wanted, position) => {
    const present = objects.findObject(wanted.name);
    const object = present ?? objects.insertNewObject(project, wanted.type, wanted.name, position);
    objects.moveObject(objects.objects.indexOf(object), position);
    if (present && [wanted, present].some(isBeingEdited)) return;
    const own = object.save();
    const complying = present ? withPartsOf(wanted.save(), own) : wanted.save();
    if (present && isBeingEdited(wanted.variables)) complying['variables'] = own['variables'];
    // Editors may hold parts of the object, so it is only reloaded when something differs.
    if (JSON.stringify(complying) !== JSON.stringify(own)) object.load(complying, project);
    if (!present) object.resetPersistentUuid();
  });
  objects.rootFolder.load(model.objects.rootFolder.save(), objects.objects);
  const groups = model.objects.groups.save();
  // The same goes for groups.
  if (JSON.stringify(groups) !== JSON.stringify(objects.groups.save())) objects.groups.load(groups);
  variant.instances.removeInstances(({ objectName }) => !objects.hasObjectNamed(objectName));
}

/** An object's record, but with exactly the parts that another one has. */
const withPartsOf = (model: JsonRecord, own: JsonRecord): JsonRecord => ({
  ...own,
  behaviors: matchingBehaviors(model['behaviors'] as JsonRecord[], own['behaviors'] as JsonRecord[]),
  effects: matching(model['effects'] as JsonRecord[], own['effects'] as JsonRecord[], 'effectType'),
  variables: matching(model['variables'] as JsonRecord[], own['variables'] as JsonRecord[], 'type'),
});

const isIn = (list: JsonRecord[], { name }: JsonRecord): boolean =>
  list.some((other) => other['name'] === name);

/** A behavior that replaces a removed one of the same type is treated as a rename. */
function matchingBehaviors(model: JsonRecord[], own: JsonRecord[]): JsonRecord[] {
  const gone = own.filter((behavior) => !isIn(model, behavior));
  return matching(model, own, 'type').map((behavior) => {
    if (isIn(own, behavior)) return behavior;
    const index = gone.findIndex(({ type }) => type === behavior['type']);
    const [former] = index < 0 ? [] : gone.splice(index, 1);
    return former ? { ...former, name: behavior['name'] ?? '' } : behavior;
  });
}

/** For each part of the model: the own one of that name and type, if there is one. Structures keep other children. */
function matching(model: JsonRecord[], own: JsonRecord[], typeKey: string): JsonRecord[] {
  return model.map((wanted) => {
    const same = own.find((part) => part['name'] === wanted['name'] && part[typeKey] === wanted[typeKey]);
    if (!same) return wanted;
    const [wantedChildren, children] = [wanted['children'], same['children']];
    if (same['type'] !== 'structure' || !Array.isArray(wantedChildren) || !Array.isArray(children))
      return same;
    const [modelChildren, ownChildren] = [wantedChildren as JsonRecord[], children as JsonRecord[]];
    const others = ownChildren.filter((child) => !isIn(modelChildren, child));
    return { ...same, children: [...matching(modelChildren, ownChildren, typeKey), ...others] };
  });
}
