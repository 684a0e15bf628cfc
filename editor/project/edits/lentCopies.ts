/** Copies of what Cancel or undo will put back: a refactoring rewrites them as if they were in the project. */
import type { LoadingScreen, Project, SerializerElement } from '@core/library';
import type { SerializableObject } from '@core/serialization/SerializableObject';

interface NamedItem extends SerializableObject {
  name: string;
}

/** Nothing in a project has this name, so that no reference means a copy. */
export const copyName = '\0';

function serialize(object: SerializableObject): SerializerElement {
  const element = new vn.SerializerElement();
  object.serializeTo(element);
  return element;
}

/** Adds a copy to the list. Returns the function that removes it, and returns its content. */
export function lendCopy(
  project: Project,
  list: NamedItem[],
  type: new () => NamedItem,
  content: SerializerElement,
): () => SerializerElement {
  const copy = new type();
  copy.unserializeFrom(project, content);
  const { name } = copy;
  copy.name = copyName;
  list.push(copy);
  return () => {
    list.splice(list.indexOf(copy), 1);
    copy.name = name;
    const rewritten = serialize(copy);
    copy.delete();
    return rewritten;
  };
}

/** There is only one loading screen. What it refers to is an image, as are the icons. */
function lendLoadingScreen(project: Project, content: SerializerElement): () => SerializerElement {
  const copy: LoadingScreen = new vn.LoadingScreen();
  copy.unserializeFrom(content);
  const icons = project.getPlatformSpecificAssets();
  icons.set(copyName, '', copy.getBackgroundImageResourceName());
  return () => {
    copy.setBackgroundImageResourceName(icons.get(copyName, ''));
    icons.set(copyName, '', '');
    const rewritten = serialize(copy);
    copy.delete();
    return rewritten;
  };
}

/** The lists of objects, groups and layers. */
function* getLists({ objects, layouts, extensions }: Project): Generator<NamedItem[]> {
  const customObjects = extensions.flatMap((extension) => extension.objects.entities);
  const variants = customObjects.flatMap((each) => [each.defaultVariant, ...each.variants.variants]);
  const scenes = [...layouts, ...variants];
  for (const container of [objects, ...scenes.map((scene) => scene.objects)]) {
    yield container.objects;
    yield container.groups.groups;
  }
  for (const { layers } of scenes) yield layers.layers;
  const owners = [
    ...extensions,
    ...extensions.flatMap(({ behaviors }) => behaviors.entities),
    ...customObjects,
  ];
  for (const { eventsFunctions } of owners)
    for (const { objectGroups } of eventsFunctions.functions) yield objectGroups.groups;
}

/** Lends the former content of an item that is in the project. Nothing else refers to what can get another name. */
export function lendFormerContent(
  project: Project,
  item: object,
  content: SerializerElement,
): (() => SerializerElement) | undefined {
  if (item === project.loadingScreen) return lendLoadingScreen(project, content);
  for (const list of getLists(project))
    if (list.includes(item as NamedItem))
      return lendCopy(project, list, item.constructor as new () => NamedItem, content);
  return undefined;
}
