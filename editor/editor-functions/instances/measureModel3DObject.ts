import type { Project, vnObject } from '@core/library';
import type { FittedModel } from '@runtime/drawing/models/fitModel';
import { modelLocations } from '@runtime/drawing/models/modelLocations';
import { round } from './boxes';

/** In pixels; the points from the minimum corner of the box. */
export interface ModelMeasurement {
  size: number[];
  origin: number[];
  center: number[];
  /** False when these depend on a model that could not be read, and are only a guess. */
  isExact: boolean;
}

/** By loaded model, so that a file that is loaded again is measured again; then by the object's settings. */
const fittedModels = new WeakMap<object, Map<string, FittedModel>>();

function getModel3DObjectSettings(object: vnObject) {
  const properties = object.getConfiguration().getProperties();
  const read = (name: string) => properties.get(name).getValue();
  const readNumber = (name: string) => Number.parseFloat(read(name)) || 0;
  return {
    modelResourceName: read('modelResourceName'),
    width: readNumber('width'),
    height: readNumber('height'),
    depth: readNumber('depth'),
    keepAspectRatio: read('keepAspectRatio') === 'true',
    rotationX: readNumber('rotationX'),
    rotationY: readNumber('rotationY'),
    rotationZ: readNumber('rotationZ'),
    originLocation: read('originLocation'),
    centerLocation: read('centerLocation'),
  };
}

async function loadFittedModel(project: Project, settings: ReturnType<typeof getModel3DObjectSettings>) {
  if (project.getResourcesManager().findResource(settings.modelResourceName)?.getKind() !== 'model3D')
    return null;
  const [{ CanvasResourcesLoader }, { fitModel }] = await Promise.all([
    import('@editor/rendering/CanvasResourcesLoader'),
    import('@runtime/drawing/models/fitModel'),
  ]);
  const { scene } = await CanvasResourcesLoader.get3DModel(project, settings.modelResourceName);
  const bySettings = fittedModels.get(scene) ?? new Map<string, FittedModel>();
  const key = JSON.stringify(settings);
  const fitted = bySettings.get(key) ?? fitModel(scene, settings);
  fittedModels.set(scene, bySettings.set(key, fitted));
  return Number.isFinite(fitted.size.length() + fitted.origin.length()) ? fitted : null;
}

/** Fits the model as the game does. Never rejects: without the model, the object's own settings stand in. */
export async function measureModel3DObject(object: vnObject, project: Project): Promise<ModelMeasurement> {
  const settings = getModel3DObjectSettings(object);
  const fitted = await loadFittedModel(project, settings).catch((error) => {
    console.warn(`[tools] Unable to measure the model "${settings.modelResourceName}":`, error);
    return null;
  });
  const size = fitted?.size.toArray() ?? [settings.width, settings.height, settings.depth];
  const origin = fitted?.origin.toArray() ?? modelLocations[settings.originLocation] ?? [null];
  const center = fitted?.center.toArray() ?? modelLocations[settings.centerLocation] ?? [null];
  return {
    size: size.map(round),
    origin: size.map((length, axis) => round(length * (origin[axis] ?? 0))),
    center: size.map((length, axis) => round(length * (center[axis] ?? 0.5))),
    isExact: !!fitted || (!settings.keepAspectRatio && [...origin, ...center].every((part) => part !== null)),
  };
}
