import { evtTools, makeEffectData, type RuntimeScene, reportError } from '@runtime/engine';
import { type Look, lookNames, looks, skyEffectType } from './internal/looks';

const prefix = '3D look: ';

/** The effects of a look by their role, in the order in which they apply. */
const effectTypes = {
  Sky: skyEffectType,
  Sun: 'Scene3D::DirectionalLight',
  'Sky light': 'Scene3D::HemisphereLight',
  'Ambient light': 'Scene3D::AmbientLight',
  Fog: 'Scene3D::ExponentialFog',
  Occlusion: 'Scene3D::N8AO',
  Bloom: 'Scene3D::Bloom',
  'Tone mapping': 'Scene3D::ToneMapping',
  Saturation: 'Scene3D::HueAndSaturation',
  Contrast: 'Scene3D::BrightnessAndContrast',
};
type Role = keyof typeof effectTypes;

/** A layer's own effects of these types would add up with those of the look. */
const replacedTypes = [
  ...(['Sun', 'Sky light', 'Ambient light', 'Fog', 'Bloom', 'Tone mapping'] as const).map(
    (role) => effectTypes[role],
  ),
  'Scene3D::LinearFog',
];
const skyboxType = 'Scene3D::Skybox';

const shadows = {
  isCastingShadow: true,
  shadowQuality: 'medium',
  shadowRenderingMode: 'fittedToCameraView',
  shadowDistance: 5000,
  distanceFromCamera: 6000,
  shadowNormalBias: 1,
};

function applyLook(scene: RuntimeScene, layerName: string, lookName: string, image = ''): void {
  if (!lookNames.includes(lookName)) {
    reportError(`There is no 3D look "${lookName}". The looks are: ${lookNames.join(', ')}.`);
    return;
  }
  const look: Look = looks[lookName as keyof typeof looks];
  const layer = scene.getLayer(layerName);
  const { effects } = layer;
  for (const { name, type } of effects.effects) {
    const isReplaced = replacedTypes.includes(type) || ((image || look.isClosed) && type === skyboxType);
    if (isReplaced && !name.startsWith(prefix)) effects.setEnabled(name, false);
  }

  const hasSkybox = effects.effects.some(({ type, isEnabled }) => isEnabled && type === skyboxType);
  // A sky that nobody asked for must not hide the layers behind.
  const isSeen = image !== '' || scene.getLayers()[0] === layer;
  const sky = {
    image,
    isSeen,
    horizon: look.fog.color,
    zenith: look.zenith,
    environmentIntensity: look.environment,
  };
  const parameters: Partial<Record<Role, Record<string, number | string | boolean>>> = {
    ...(!hasSkybox && { Sky: sky }),
    Sun: { top: 'Z+', ...shadows, ...look.sun },
    'Sky light': { top: 'Z+', elevation: 90, ...look.skyLight },
    Fog: look.fog,
    Bloom: look.bloom,
    'Tone mapping': { mode: 'Neutral', exposure: 1 },
    ...look.extras,
  };
  const wanted = Object.entries(effectTypes).flatMap(([role, type]) => {
    const own = parameters[role as Role];
    return own ? makeEffectData(prefix + role, type, own) : [];
  });
  effects.replaceGroup(prefix, wanted);
}

evtTools['looks3D'] = { applyLook };
