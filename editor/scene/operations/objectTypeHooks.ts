/** What the editor does by itself for some types of objects. */
import type { InitialInstance, vnObject } from '@core/library';
import { msg } from '@foundation/i18n';
import type { SceneEditor } from '../model/SceneEditor';
import type { InfoBarDetails } from '../model/SceneEditorState';
import { findObject, type SceneTarget } from '../model/SceneTarget';
import { addLightingLayer, findLightingLayer } from './layers';

/** Each hook returns what to tell the user, if it did something. */
interface ObjectTypeHooks {
  onObjectAdded(target: SceneTarget, object: vnObject): InfoBarDetails | null;
  onInstanceAdded(target: SceneTarget, instance: InitialInstance): InfoBarDetails | null;
}

const sceneEditorObjectTypeHooks: Partial<Record<string, ObjectTypeHooks>> = {
  'Lighting::LightObject': {
    onObjectAdded(target) {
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
      if (layerName === undefined || layerName === instance.layer) return null;
      instance.setLayer(layerName);
      return {
        identifier: 'object-moved-in-lighting-layer',
        message: msg('The light object was automatically placed on the Lighting layer.'),
      };
    },
  },
};

/** To call after creating objects, before adding their instances. */
export function runObjectAddedHooks({ target, store }: SceneEditor, objects: readonly vnObject[]): void {
  for (const object of objects) {
    const infoBar = sceneEditorObjectTypeHooks[object.getType()]?.onObjectAdded(target, object);
    if (infoBar) store.update({ infoBar });
  }
}

/** May change the instances: the caller reports the edit afterwards. */
export function runInstanceAddedHooks({ target, store }: SceneEditor, instances: readonly InitialInstance[]) {
  let infoBar: InfoBarDetails | null = null;
  for (const instance of instances) {
    const type = findObject(target, instance.objectName)?.getType() ?? '';
    infoBar = sceneEditorObjectTypeHooks[type]?.onInstanceAdded(target, instance) ?? infoBar;
  }
  if (infoBar) store.update({ infoBar });
}
