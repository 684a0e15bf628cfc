/** What the editor does by itself for some types of objects. */
import type { InitialInstance, Layer, vnObject } from '@core/library';
import { renderIn3DForFirstChild } from '@editor/project/objects/objectEdits';
import { msg } from '@foundation/i18n';
import type { SceneEditor } from '../model/SceneEditor';
import type { InfoBarDetails } from '../model/SceneEditorState';
import { findObject, getObjectMetadata, type SceneTarget } from '../model/SceneTarget';
import { addLightingLayer, findLightingLayer } from './layers';

/** Each hook returns what to tell the user, if it did something. */
interface ObjectTypeHooks {
  /**
   * Runs before the object has instances, so it can prepare the target, for example by adding a
   * layer.
   */
  onObjectAdded(target: SceneTarget, object: vnObject): InfoBarDetails | null;
  /**
   * May move the instance to another layer. Null means that there is nothing to tell.
   */
  onInstanceAdded(target: SceneTarget, instance: InitialInstance): InfoBarDetails | null;
}

/**
 * Looked up by the exact type of an object. An entry here takes the place of hooksFor3D, it
 * doesn't add to it.
 */
const sceneEditorObjectTypeHooks: Partial<Record<string, ObjectTypeHooks>> = {
  'Lighting::LightObject': {
    onObjectAdded(target) {
      // Keeps it to one layer: for two new lights, the first call adds it and the second stops
      // here.
      if (findLightingLayer(target)) return null;
      addLightingLayer(target, 128);
      return {
        identifier: 'automatic-lighting-layer',
        message: msg(
          'A lighting layer was created. Lights will be placed on it automatically. You can change the ambient light color in the properties of this layer',
        ),
      };
    },
    onInstanceAdded(target, instance) {
      const layerName = findLightingLayer(target)?.getName();
      // Compared with undefined because an empty name is valid: it is the one of the base layer.
      if (layerName === undefined || layerName === instance.layer) return null;
      instance.setLayer(layerName);
      return {
        identifier: 'object-moved-in-lighting-layer',
        message: msg('The light object was automatically placed on the Lighting layer.'),
      };
    },
  },
};

const hooksFor3D: ObjectTypeHooks = {
  onObjectAdded(target) {
    // Concerns only the children of a custom object that is still rendered in 2D.
    if (!target.eventsBasedObject || target.eventsBasedObject.isRenderedIn3D()) return null;
    // This call makes the change itself, and its result tells whether it did. A custom object that
    // was set to 2D and has other children stays as it is, and the user gets the second message.
    return renderIn3DForFirstChild(target)
      ? {
          identifier: 'custom-object-now-3d',
          message: msg('This custom object is now rendered in 3D, as its first child is a 3D object.'),
        }
      : {
          identifier: '3d-child-of-2d-custom-object',
          message: msg(
            'Games won\'t show this 3D object, as the custom object is rendered in 2D. To change that, turn on "Use 3D rendering" in the properties of the custom object.',
          ),
        };
  },
  onInstanceAdded({ layersContainer }, instance) {
    const isFlat = (layer: Layer) => layer.getRenderingType() === '2d' || layer.isLightingLayer();
    const { layers } = layersContainer;
    // An instance whose layer isn't in the list stays where it is, as no layer matches.
    if (!layers.some((layer) => layer.getName() === instance.layer && isFlat(layer))) return null;
    // Takes the lowest layer that can show 3D. With a base layer for 3D and a 2D layer "Top", a
    // box added to "Top" moves to the base layer.
    const layer3D = layers.find((layer) => !isFlat(layer));
    if (layer3D) instance.setLayer(layer3D.getName());
    return layer3D
      ? {
          identifier: '3d-object-moved-to-3d-layer',
          message: msg(
            'The 3D object was placed on another layer, as the selected one only shows 2D objects.',
          ),
        }
      : {
          identifier: '3d-object-without-3d-layer',
          message: msg("Games won't show this 3D object, as all layers only show 2D objects."),
        };
  },
};

function getHooks(target: SceneTarget, object: vnObject | null): ObjectTypeHooks | undefined {
  if (!object) return undefined;
  const hooks = sceneEditorObjectTypeHooks[object.getType()];
  // The metadata is read only for types without an entry of their own.
  return hooks ?? (getObjectMetadata(target, object).isRenderedIn3D() ? hooksFor3D : undefined);
}

/** To call after creating objects, before adding their instances. */
export function runObjectAddedHooks({ target, store }: SceneEditor, objects: readonly vnObject[]): void {
  // One object at a time, so that a hook sees what the previous one changed. If several have a
  // message, the last one stays in the info bar.
  for (const object of objects) {
    const infoBar = getHooks(target, object)?.onObjectAdded(target, object);
    if (infoBar) store.update({ infoBar });
  }
}

/** May change the instances: the caller reports the edit afterwards. */
export function runInstanceAddedHooks({ target, store }: SceneEditor, instances: readonly InitialInstance[]) {
  let infoBar: InfoBarDetails | null = null;
  for (const instance of instances) {
    // An instance whose object can't be found has no hooks and is left alone.
    const hooks = getHooks(target, findObject(target, instance.objectName));
    // A null result keeps the earlier message, so the last real one is shown, in a single update
    // after the loop.
    infoBar = hooks?.onInstanceAdded(target, instance) ?? infoBar;
  }
  if (infoBar) store.update({ infoBar });
}
