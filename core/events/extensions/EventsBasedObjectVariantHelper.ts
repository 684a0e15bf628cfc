import type { Project } from '../../model/project/Project';
import type { JsonRecord } from '../../serialization/json';
import type { EventsBasedObject } from './EventsBasedObject';
import type { EventsBasedObjectVariant } from './EventsBasedObjectVariant';

/**
 * Keeps the variants of a custom object in step with its default one: events are written for that, so all must
 * have the same children, with the same behaviors, variables and effects. What these are like is up to each.
 */
export class EventsBasedObjectVariantHelper {
  static complyVariantsToEventsBasedObject(project: Project, object: EventsBasedObject): void {
    for (const variant of object.variants.variants) comply(variant, object.defaultVariant, project);
  }
}

function comply(variant: EventsBasedObjectVariant, model: EventsBasedObjectVariant, project: Project): void {
  const { objects } = variant;
  for (const { name, type } of [...objects.objects])
    if (!model.objects.objects.some((wanted) => wanted.name === name && wanted.type === type))
      objects.removeObject(name);

  model.objects.objects.forEach((wanted, position) => {
    const present = objects.findObject(wanted.name);
    const object = present ?? objects.insertNewObject(project, wanted.type, wanted.name, position);
    objects.moveObject(objects.objects.indexOf(object), position);
    const own = object.save();
    const complying = present ? withPartsOf(wanted.save(), own) : wanted.save();
    // Editors may show the parts of the object: it is only loaded anew when something is different.
    if (JSON.stringify(complying) !== JSON.stringify(own)) object.load(complying, project);
    if (!present) object.resetPersistentUuid();
  });
  objects.rootFolder.load(model.objects.rootFolder.save(), objects.objects);
  objects.groups.load(model.objects.groups.save());
  variant.instances.removeInstances(({ objectName }) => !objects.hasObjectNamed(objectName));
}

/** An object's record, but with exactly the parts that another one has. */
const withPartsOf = (model: JsonRecord, own: JsonRecord): JsonRecord => ({
  ...own,
  behaviors: matching(model['behaviors'] as JsonRecord[], own['behaviors'] as JsonRecord[], 'type'),
  effects: matching(model['effects'] as JsonRecord[], own['effects'] as JsonRecord[], 'effectType'),
  variables: matching(model['variables'] as JsonRecord[], own['variables'] as JsonRecord[], 'type'),
});

/** For each part of the model: the own one of that name and type, if there is one. */
function matching(model: JsonRecord[], own: JsonRecord[], typeKey: string): JsonRecord[] {
  return model.map((wanted) => {
    const same = own.find((part) => part['name'] === wanted['name'] && part[typeKey] === wanted[typeKey]);
    if (!same) return wanted;
    const [wantedChildren, children] = [wanted['children'], same['children']];
    return same['type'] === 'structure' && Array.isArray(wantedChildren) && Array.isArray(children)
      ? { ...same, children: matching(wantedChildren as JsonRecord[], children as JsonRecord[], typeKey) }
      : same;
  });
}
