/** What Cancel or undo puts back into the project, other than events, instances and variables. */
import type { Project, SerializerElement } from '@core/library';
import type { SerializableList, SerializableObject } from '@core/serialization/SerializableObject';

interface Item extends SerializableObject {
  name?: string | undefined;
}

/** An object, a group, a layer or the loading screen. */
export interface FormerItem {
  readonly project: Project;
  /** Where the project has it. */
  readonly list: Item[];
  readonly type: new () => Item;
  /** Has the content that is put back, which refactorings replace. */
  readonly holder: { content: SerializerElement };
}

/** Nothing in a project has this name, so that no reference means a former item. */
const noName = '\0';

/** The element is never freed: it is garbage collected with what keeps it. */
export function serialize(object: SerializableObject | SerializableList): SerializerElement {
  const element = new vn.SerializerElement();
  object.serializeTo(element);
  return element;
}

/** Adds the item to its list. Returns the function that takes it out again, and keeps what has become of it. */
export function lendFormerItem({ project, list, type, holder }: FormerItem): () => void {
  const item = new type();
  item.unserializeFrom(project, holder.content);
  const { name } = item;
  if (name !== undefined) item.name = noName;
  list.push(item);
  return () => {
    list.splice(list.indexOf(item), 1);
    item.name = name;
    holder.content = serialize(item);
    item.delete();
  };
}

/** The lists of all that refers to something which can get another name. */
function* getLists({ objects, layouts, extensions, loadingScreens }: Project): Generator<Item[]> {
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
  yield loadingScreens;
}

/** The former content of something that is in the project; none if refactorings don't concern it. */
export function findFormerItem(
  project: Project,
  item: object,
  holder: FormerItem['holder'],
): FormerItem | undefined {
  for (const list of getLists(project))
    if (list.includes(item as Item))
      return { project, list, type: item.constructor as FormerItem['type'], holder };
  return undefined;
}
