/*
 * Writes an object as an asset record that another project can take in, together with the
 * resources, extensions and named variants it depends on. The required extensions come from the
 * cache, which can be shared between several exports. Resource names are gathered from the object
 * and from those extensions into one helper, and then matched with the resources of the project.
 * The record goes into the element, while the resource names are also added to the caller's
 * vector.
 */
import type { VectorString } from '../../binding/collections';
import type { EventsBasedObjectVariant } from '../../events/extensions/EventsBasedObjectVariant';
import { CustomObjectConfiguration } from '../../model/objects/CustomObjectConfiguration';
import type { vnObject } from '../../model/objects/vnObject';
import type { Project } from '../../project/Project';
import type { SerializerElement } from '../../serialization/SerializerElement';
import { ResourcesInUseHelper } from '../resources/ResourcesInUseHelper';
import { renameResourcesInExtension, renameResourcesInObject } from '../resources/renameResources';
import type { ExtensionDependencyCache } from './ExtensionDependencyCache';

/** Serializes objects as assets for other projects, with their dependencies. */
export class ObjectAssetSerializer {
  /** The names of the resources that the object uses are added to the vector. */
  static serializeTo(
    project: Project,
    object: vnObject,
    fullName: string,
    element: SerializerElement,
    usedResourceNames: VectorString,
    cache: ExtensionDependencyCache,
  ): void {
    const variants = findVariants(project, object);
    const helper = new ResourcesInUseHelper(project.resources);
    const extensions = cache.findRequiredExtensions(project, object);
    // The walks made for renaming serve to collect here: each name they meet is passed to the
    // helper. Empty names skip it, so an unset field adds no resource.
    const collect = (kind: string, name: string) => (name ? helper.rename(kind, name) : '');
    renameResourcesInObject(object, collect, project.resources);
    for (const extension of extensions) renameResourcesInExtension(project, extension, collect);
    // Read only after both walks, when the helper has met the names from the object and from its
    // extensions.
    const usedNames = helper.getAllResources().items;
    // Filtering the project's own list gives its order and lists a resource once, however often it
    // is used. Names that the project has no resource for drop out.
    const resources = project.resources.resources.filter(({ name }) => usedNames.has(name));
    for (const { name } of resources) usedResourceNames.push_back(name);

    element.setPlain({
      name: fullName,
      objectAssets: [
        {
          object: object.save(),
          resources: resources.map((resource) => resource.save()),
          requiredExtensions: Array.from(extensions, ({ name, version }) => ({
            extensionName: name,
            extensionVersion: version,
          })),
          variants: variants.map(({ objectType, variant }) => ({ objectType, variant: variant.save() })),
        },
      ],
    });
  }
}

interface UsedVariant {
  objectType: string;
  variant: EventsBasedObjectVariant;
}

/** The named variants that an object and its children use. Default ones come with the extension. */
function findVariants(project: Project, object: vnObject): UsedVariant[] {
  // Keyed by the variant itself, since variants of different objects can share a name.
  const used = new Map<EventsBasedObjectVariant, UsedVariant>();
  const visit = ({ type, configuration }: vnObject) => {
    const definition = project.findEventsBasedObject(type);
    // Only custom objects with a known definition have variants to follow, so the descent ends at
    // any other object.
    if (!definition || !(configuration instanceof CustomObjectConfiguration)) return;
    const { variantName } = configuration;
    // A name that matches no variant falls back to the default one.
    const variant =
      definition.variants.variants.find(({ name }) => name === variantName) ?? definition.defaultVariant;
    if (used.has(variant)) return;
    // Entered before the children are visited: a variant that contains itself through its children
    // would otherwise recurse without end.
    used.set(variant, { objectType: type, variant });
    for (const child of variant.objects.objects) visit(child);
  };
  visit(object);
  // Variants without a name are dropped only now, because their children had to be visited first.
  // A default variant with a child that uses "Old" thus still yields "Old".
  return [...used.values()].filter(({ variant }) => variant.name !== '');
}
