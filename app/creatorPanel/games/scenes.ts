/*
 * Looks things up in a stored project without changing it: the scene and object that an edit
 * means, one instance among its equals, and a reduced picture of the first scene. Where nothing
 * matches, the result is undefined, or null for the picture, so callers have to check. An item's
 * index in the picture counts the same way as findInstance does, so an edit can refer back to what
 * was shown.
 */
import type {
  EditChange,
  SceneLayout,
  StoredInstance,
  StoredObject,
  StoredProject,
  StoredScene,
} from './Games';

export const findLayer3D = (scene: StoredScene) =>
  scene.layers.find(({ renderingType }) => renderingType === '3d' || renderingType === '2d+3d');

export const is3D = (scene: StoredScene): boolean => findLayer3D(scene) !== undefined;

/** The scene that the game starts with. */
export const findFirstScene = ({ layouts, firstLayout }: StoredProject): StoredScene | undefined =>
  layouts.find(({ name }) => name === firstLayout) ?? layouts[0];

/** What a change is about. */
export function findTarget(
  project: StoredProject,
  { scene: sceneName, object: objectName }: EditChange,
): { scene?: StoredScene; object?: StoredObject } {
  const scene =
    sceneName === undefined || sceneName === null
      ? findFirstScene(project)
      : project.layouts.find(({ name }) => name === sceneName);
  // Objects of the scene come before those of the project, so the scene's wins if both have one of
  // that name. An unknown scene name leaves just the project's.
  const objects = [...(scene?.objects ?? []), ...project.objects];
  return { scene, object: objects.find(({ name }) => name === objectName) };
}

/** The instance that a change is about: by its id, or else by its place among those of the object. */
export function findInstance(
  { instances }: StoredScene,
  { object, index, instanceId }: EditChange,
): StoredInstance | undefined {
  const ofObject = instances.filter(({ name }) => name === object);
  // Without an id, an index that isn't a whole number means the first instance; one past the end
  // gives undefined.
  return instanceId === undefined
    ? ofObject[Number.isInteger(index) ? Number(index) : 0]
    : ofObject.find(({ persistentUuid }) => persistentUuid === instanceId);
}

export const getFrames = ({ animations = [] }: StoredObject) =>
  animations.flatMap(({ directions = [] }) => directions).flatMap(({ sprites = [] }) => sprites);

const mostItems = 1200;
/** What covers a whole world, and would hide the rest of it. */
const grounds3D = ['GroundGrass', 'Hills'];

export function layout(project: StoredProject | null): SceneLayout | null {
  const scene = project && findFirstScene(project);
  if (!scene) return null;
  const world = is3D(scene);
  const counts = new Map<string, number>();
  const items: SceneLayout['items'] = [];
  for (const { name, layer, x, y, width, height } of scene.instances) {
    // Counted before anything is left out: if the second of three equal instances is hidden, the
    // others keep 0 and 2, the places where findInstance looks for them.
    const index = counts.get(name) ?? 0;
    counts.set(name, index + 1);
    const isHidden = name === 'Backdrop' || (world && grounds3D.includes(name));
    const isShown = (layer === '' || layer === 'Background') && !isHidden;
    if (isShown && items.length < mostItems && Number.isFinite(x) && Number.isFinite(y))
      items.push({ name, x, y, w: width || 36, h: height || 36, index });
  }
  const { windowWidth, windowHeight } = project.properties;
  const { name, r, v, b } = scene;
  return { scene: name, world, items, sky: [r, v, b], width: windowWidth, height: windowHeight };
}
