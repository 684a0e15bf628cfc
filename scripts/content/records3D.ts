import './loadExtensions';
import type { JsonRecord } from '@core/serialization/json';
import { models } from './models';
import { measure } from './models/Model';
import { variables } from './records';
import { skyFaces } from './skies';

/* Shorthands for the records of 3D projects. */

interface More {
  readonly variables?: Readonly<Record<string, number | string | boolean>>;
  readonly behaviors?: readonly JsonRecord[];
  readonly hasShadow?: boolean;
}

/** An object with a 3D model, as large as the model was made. */
export function model(
  name: string,
  file: string,
  { variables: values, behaviors = [], hasShadow = true }: More = {},
): JsonRecord {
  const source = models[file];
  if (!source) throw new Error(`There is no model "${file}".`);
  return {
    name,
    type: 'Scene3D::Model3DObject',
    variables: variables(values),
    behaviors: [...behaviors],
    content: {
      modelResourceName: `assets/models/${file}.glb`,
      ...measure(source),
      keepAspectRatio: false,
      materialType: 'StandardWithoutMetalness',
      originLocation: 'ModelOrigin',
      centerLocation: 'ModelOrigin',
      isCastingShadow: hasShadow,
      isReceivingShadow: true,
      animations: (source.clips ?? []).map(({ name: clip, isOnce = false }) => ({
        name: clip,
        source: clip,
        loop: !isOnce,
      })),
    },
  };
}

/** An effect of a layer. Values become numbers, strings or booleans of the effect according to their type. */
const effect = (name: string, type: string, values: Readonly<Record<string, number | string | boolean>>) => ({
  name,
  effectType: `Scene3D::${type}`,
  doubleParameters: Object.fromEntries(
    Object.entries(values).filter(([, value]) => typeof value === 'number'),
  ),
  stringParameters: Object.fromEntries(
    Object.entries(values).filter(([, value]) => typeof value === 'string'),
  ),
  booleanParameters: Object.fromEntries(
    Object.entries(values).filter(([, value]) => typeof value === 'boolean'),
  ),
});

export const skybox = (name: string, sky: string, light: number) =>
  effect(name, 'Skybox', {
    ...Object.fromEntries(
      skyFaces.map((face) => [`${face}FaceResourceName`, `assets/sky/${sky}_${face}.png`]),
    ),
    top: 'Z+',
    environmentIntensity: light,
  });

const shadows = {
  isCastingShadow: true,
  shadowQuality: 'medium',
  shadowRenderingMode: 'fittedToCameraView',
  shadowNormalBias: 1,
};
type LightValues = Readonly<Record<string, number | string>>;

/** A 3D look is applied by an event, so the editor doesn't show it. In the game, the look turns these lights off. */
export const editorLights = (sun: LightValues, sky: LightValues): JsonRecord[] => [
  effect('Sun in the editor', 'DirectionalLight', { top: 'Z+', ...shadows, ...sun }),
  effect('Sky light in the editor', 'HemisphereLight', { top: 'Z+', elevation: 90, rotation: 0, ...sky }),
];
