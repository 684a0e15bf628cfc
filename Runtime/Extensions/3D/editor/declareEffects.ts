/*
 * Declares the 3D effects for layers: fogs, lights, the skybox and the effects that process the
 * rendered image. makeEffects returns a table with the texts, properties and default values of
 * each effect, and declareEffects goes through it, adding what they all have in common and the
 * script to include. Rows used by several effects are built once at the top of makeEffects and
 * completed where they are used, while the long list of shadow properties has a function of its
 * own.
 */
import type { CoreLibrary } from '@core/initialize';
import type { PlatformExtension } from '@core/library';
import { declareEffect, type EffectRow } from '@core/tables/extensionTable';
import type { PropertyRow } from '@core/tables/propertyTable';
import type { Translate } from '../../JsExtension';
import { folder } from './sharedRows';

/**
 * The script is needed only to build the include path. declareEffects takes it out of the row, so
 * that declareEffect receives the fields of an EffectRow without it.
 */
interface Effect3DRow extends EffectRow {
  /** The script that shows it; the one of the effect's own name unless given. */
  readonly script?: string;
}

/**
 * The ambient, directional and hemisphere lights share this help page.
 */
const lightHelp = '/objects/3d-light';

/** By the names that projects store, without the extension's prefix. */
function makeEffects({ MeasurementUnit }: CoreLibrary): Record<string, Effect3DRow> {
  // Only the type and the unit are shared. Each row that spreads this adds its own name, label and
  // starting value, as the elevation and the hue do. The const assertion keeps the type as the
  // literal 'number' instead of a general string.
  const degrees = { type: 'number', unit: MeasurementUnit.getDegreeAngle() } as const;
  // The same for lengths. It is also passed to makeShadows, which is outside this function and has
  // no access to the measurement units.
  const pixels = { type: 'number', unit: MeasurementUnit.getPixel() } as const;
  // The six faces of the skybox start from this and add a name and a label.
  const image = { type: 'resource', value: '', extraInfo: 'image' } as const;
  // The choices are left out because they differ: the lights offer Z+ and Y-, while the skybox
  // adds a legacy orientation and longer labels. The default, Z+, has to be present in each of
  // these lists.
  const top = {
    name: 'top',
    type: 'choice',
    value: 'Z+',
    label: '3D world top',
    group: 'Orientation',
  } as const;
  // Gives the three rows that orient a light. Only the starting elevation varies: the directional
  // light begins at 45°, so it comes in at a slant, and the hemisphere light at 90°, the maximum.
  // The rotation starts at 0 for both. The rows are spread into the list of the light, so their
  // place there decides where they are shown.
  const makeOrientation = (elevation: number): PropertyRow[] => [
    { ...top, choices: ['Z+', 'Y-'] },
    {
      ...degrees,
      name: 'elevation',
      value: elevation,
      label: 'Elevation',
      description: 'Maximal elevation is reached at 90°.',
      group: 'Orientation',
    },
    { ...degrees, name: 'rotation', value: 0, label: 'Rotation', group: 'Orientation' },
  ];
  // Both fogs use this row as it is. Its name is the key under which the color is stored, so it
  // can't be reworded like the label.
  const fogColor = { name: 'color', type: 'color', value: '255;255;255', label: 'Fog color' } as const;
  // Only the label changes: a light stores its color under the same name as a fog, and also starts
  // white. The hemisphere light has two colors instead, with names of their own.
  const lightColor = { ...fogColor, label: 'Light color' };
  // No value is given, because a good start depends on the effect: 0.75 for the ambient light, 0.5
  // for the directional and hemisphere lights, and 3 for the ambient occlusion. A new use has to
  // add its own.
  const intensity = { name: 'intensity', type: 'number', label: 'Intensity' } as const;

  // Both the keys and the property names are identifiers, read again at runtime: ToneMapping is
  // registered there as Scene3D::ToneMapping and reads 'mode' and 'exposure'. The first item of
  // each pair of choices is such an identifier too. A tone mapping mode must be spelled as in the
  // runtime's list, otherwise the effect falls back to Neutral. Labels and descriptions can be
  // changed freely. The descriptions also tell users in which order to stack the effects:
  // exposure, depth of field and bloom before the tone mapping, color adjustments after it.
  return {
    LinearFog: {
      fullName: 'Fog (linear)',
      description: 'Linear fog for 3D objects.',
      properties: [
        fogColor,
        { name: 'near', type: 'number', value: 200, label: 'Distance where the fog starts' },
        { name: 'far', type: 'number', value: 2000, label: 'Distance where the fog is fully opaque' },
      ],
    },
    ExponentialFog: {
      fullName: 'Fog (exponential)',
      description: 'Exponential fog for 3D objects.',
      properties: [
        fogColor,
        {
          name: 'density',
          type: 'number',
          value: 0.0012,
          label: 'Density',
          description:
            'Density of the fog. Usual values are between 0.0005 (far away) and 0.005 (very thick fog).',
        },
      ],
    },
    AmbientLight: {
      fullName: 'Ambient light',
      description:
        'A light that illuminates all objects from every direction. Often used along with a Directional light (though a Hemisphere light can be used instead of an Ambient light).',
      helpPath: lightHelp,
      properties: [lightColor, { ...intensity, value: 0.75 }],
    },
    DirectionalLight: {
      fullName: 'Directional light',
      description:
        "A very far light source like the sun. This is the light to use for casting shadows for 3D objects (other lights won't emit shadows). Often used along with a Hemisphere light.",
      helpPath: lightHelp,
      properties: [
        lightColor,
        { ...intensity, value: 0.5 },
        ...makeOrientation(45),
        ...makeShadows(pixels).map((row) => ({ ...row, group: 'Shadows' })),
      ],
    },
    HemisphereLight: {
      fullName: 'Hemisphere light',
      description:
        'A light that illuminates objects from every direction with a gradient. Often used along with a Directional light.',
      helpPath: lightHelp,
      properties: [
        { name: 'skyColor', type: 'color', value: '255;255;255', label: 'Sky color' },
        { name: 'groundColor', type: 'color', value: '127;127;127', label: 'Ground color' },
        { ...intensity, value: 0.5 },
        ...makeOrientation(90),
      ],
    },
    Skybox: {
      fullName: 'Skybox',
      description: 'Display a background on a cube surrounding the scene.',
      properties: [
        { ...image, name: 'rightFaceResourceName', label: 'Right face (X+)' },
        { ...image, name: 'leftFaceResourceName', label: 'Left face (X-)' },
        { ...image, name: 'topFaceResourceName', label: 'Top face (Y+)' },
        { ...image, name: 'bottomFaceResourceName', label: 'Bottom face (Y-)' },
        { ...image, name: 'frontFaceResourceName', label: 'Front face (Z+)' },
        { ...image, name: 'backFaceResourceName', label: 'Back face (Z-)' },
        {
          ...top,
          description:
            'With Z+ or Y-, the faces are the ones of a usual cube map, as exported by most tools.',
          choices: [
            ['Z+', 'Z+ (most 3D games)'],
            ['Y-', 'Y- (side view 3D games)'],
            ['Legacy', 'Legacy Z+ (deprecated, faces must be rotated by hand)'],
          ],
        },
        {
          name: 'environmentIntensity',
          type: 'number',
          value: 1,
          label: 'Environment light intensity',
          description:
            'Intensity of the light given by the skybox to 3D boxes and 3D models using a standard material. 0 disables it.',
        },
        {
          name: 'backgroundIntensity',
          type: 'number',
          value: 1,
          label: 'Background brightness',
          description: 'Brightness of the skybox images shown in the background (1 shows them as they are).',
        },
      ],
    },
    HueAndSaturation: {
      fullName: 'Hue and saturation',
      description: 'Adjust hue and saturation. Put it after the tone mapping, if any.',
      script: 'HueAndSaturationEffect',
      properties: [
        { ...degrees, name: 'hue', value: 0, label: 'Hue', description: 'Between -180° and 180°' },
        {
          name: 'saturation',
          type: 'number',
          value: 0,
          label: 'Saturation',
          description: 'Between -1 and 1',
        },
      ],
    },
    Exposure: {
      fullName: 'Exposure',
      description: 'Adjust exposure. Put it before the tone mapping, if any.',
      script: 'ExposureEffect',
      properties: [
        { name: 'exposure', type: 'number', value: 1, label: 'Exposure', description: 'Positive value' },
      ],
    },
    ToneMapping: {
      fullName: 'Tone mapping',
      description:
        'Map the colors of the scene to the screen like a camera, to keep details in the brightest parts. Put it after the effects on the light of the scene (exposure, depth of field, bloom) and before the color adjustments (brightness and contrast, hue and saturation).',
      script: 'ToneMappingEffect',
      properties: [
        {
          name: 'mode',
          type: 'choice',
          value: 'Neutral',
          label: 'Mode',
          choices: [
            ['Neutral', 'Neutral (keeps the colors of the scene)'],
            ['ACESFilmic', 'ACES Filmic (cinematic, contrasted)'],
            ['AgX', 'AgX (realistic, soft)'],
            ['Reinhard', 'Reinhard'],
            ['Cineon', 'Cineon'],
          ],
        },
        {
          name: 'exposure',
          type: 'number',
          value: 1,
          label: 'Exposure',
          description: 'Brightness of the scene before the tone mapping.',
        },
      ],
    },
    Bloom: {
      fullName: 'Bloom',
      description: 'Make the brightest parts of the scene glow. Put it before the tone mapping, if any.',
      script: 'BloomEffect',
      properties: [
        { name: 'strength', type: 'number', value: 0.5, label: 'Strength', description: 'Between 0 and 3' },
        { name: 'radius', type: 'number', value: 0.4, label: 'Radius', description: 'Between 0 and 1' },
        {
          name: 'threshold',
          type: 'number',
          value: 0.85,
          label: 'Threshold',
          description: 'Brightness from which pixels glow, between 0 and 1. With 0, the whole scene glows.',
        },
      ],
    },
    BrightnessAndContrast: {
      fullName: 'Brightness and contrast.',
      description: 'Adjust brightness and contrast. Put it after the tone mapping, if any.',
      script: 'BrightnessAndContrastEffect',
      properties: [
        {
          name: 'brightness',
          type: 'number',
          value: 0,
          label: 'Brightness',
          description: 'Between -1 and 1',
        },
        { name: 'contrast', type: 'number', value: 0, label: 'Contrast', description: 'Between -1 and 1' },
      ],
    },
    N8AO: {
      fullName: 'Ambient occlusion',
      description:
        'Darken the creases, holes and corners where the ambient light is blocked by nearby surfaces.',
      script: 'N8AOEffect',
      properties: [
        {
          ...pixels,
          name: 'radius',
          value: 100,
          label: 'Radius',
          description:
            'Distance up to which surfaces darken each other. A radius close to the size of the objects gives the best results.',
        },
        { ...intensity, value: 3 },
        {
          name: 'distanceFalloff',
          type: 'number',
          value: 1,
          label: 'Distance falloff',
          description: 'How fast the ambient occlusion fades away with distance in proportion to its radius.',
          advanced: true,
        },
        { name: 'color', type: 'color', value: '0;0;0', label: 'Color', advanced: true },
        {
          name: 'quality',
          type: 'choice',
          value: 'Performance',
          label: 'Quality',
          description:
            'Higher qualities use more samples, giving less noisy shadows but being slower to render.',
          choices: [
            ['Performance', 'Fastest (recommended for mobile)'],
            ['Low', 'Low'],
            ['Medium', 'Medium'],
            ['High', 'High'],
            ['Ultra', 'Ultra (slowest)'],
          ],
        },
      ],
    },
    DepthOfField: {
      fullName: 'Depth of field',
      description:
        'Blur what is closer or further than the focus distance, like a camera lens. Put it before the bloom and the tone mapping, if any.',
      script: 'DepthOfFieldEffect',
      properties: [
        {
          ...pixels,
          name: 'focusDistance',
          value: 500,
          label: 'Focus distance',
          description: 'Distance from the camera where the image is the sharpest.',
        },
        {
          ...pixels,
          name: 'focusRange',
          value: 600,
          label: 'Focus range',
          description: 'Depth around the focus distance staying fully sharp.',
        },
        {
          ...pixels,
          name: 'transitionDistance',
          value: 1500,
          label: 'Transition distance',
          description: 'Distance after the focus range over which the blur increases up to its maximum.',
        },
        {
          ...pixels,
          name: 'maxBlur',
          value: 6,
          label: 'Maximum blur',
          description: 'Blur radius of the most out-of-focus parts, in pixels of the game resolution.',
        },
      ],
    },
  };
}

/**
 * The rows have no group; the directional light adds 'Shadows' to each of them. Two rendering
 * modes share this list: shadowDistance applies to the fitted mode, frustumSize to the legacy one,
 * so a change to one of these rows concerns only part of the lights. As described to users, the
 * bias grows as the quality drops: 0.001 stays 0.001 at high quality, and becomes 0.00125 at
 * medium and 0.002 at low. Although it is defined below makeEffects, this constant is ready in
 * time, because makeEffects runs only once declareEffects is called.
 */
const makeShadows = (pixels: Pick<PropertyRow, 'unit'> & { type: 'number' }): PropertyRow[] => [
  { name: 'isCastingShadow', type: 'boolean', value: false, label: 'Shadow casting' },
  {
    name: 'shadowQuality',
    type: 'choice',
    value: 'medium',
    label: 'Shadow quality',
    choices: [
      ['low', 'Low quality'],
      ['medium', 'Medium quality'],
      ['high', 'High quality'],
    ],
  },
  {
    name: 'shadowRenderingMode',
    type: 'choice',
    // The default for older projects that have no value. New lights get the other mode.
    value: 'centeredAroundCamera',
    label: 'Rendering mode',
    description:
      'Fitted to camera view draws shadows only for what the camera sees, up to the shadow distance, for sharper shadows. The legacy mode will be removed in the future.',
    choices: [
      ['fittedToCameraView', 'Fitted to camera view (default)'],
      ['centeredAroundCamera', "Centered around camera (legacy - don't use anymore)"],
    ],
  },
  {
    ...pixels,
    name: 'shadowDistance',
    value: 2000,
    label: 'Shadow distance',
    description:
      'Distance from the camera up to which shadows are drawn. The smaller it is, the sharper shadows are. Not used by the legacy rendering mode.',
  },
  {
    name: 'shadowIntensity',
    type: 'number',
    value: 1,
    label: 'Shadow intensity',
    description: 'How dark the shadows are, from 0 (no shadow) to 1 (only lit by the other lights).',
  },
  {
    name: 'shadowSoftness',
    type: 'number',
    value: 1,
    label: 'Shadow softness',
    description:
      'How blurry the edges of shadows are, in texels of the shadow map. It has no impact on performance.',
    advanced: true,
  },
  {
    name: 'minimumShadowBias',
    type: 'number',
    value: 0,
    label: 'Shadow bias',
    description:
      'Use this to avoid "shadow acne" due to depth buffer precision. Choose a value small enough like 0.001 to avoid creating distance between shadows and objects but not too small to avoid shadow glitches on low/medium quality. This value is used for high quality, and multiplied by 1.25 for medium quality and 2 for low quality.',
    advanced: true,
  },
  {
    name: 'shadowNormalBias',
    type: 'number',
    value: 0,
    label: 'Shadow normal bias',
    description:
      'Use this to avoid "shadow acne" (stripes on lit faces) without detaching shadows from objects. Surfaces are checked against the shadow map slightly above them, along their normal. In texels of the shadow map: 1 is enough in most cases.',
  },
  {
    ...pixels,
    name: 'frustumSize',
    value: 4000,
    label: 'Shadow frustum size',
    description:
      'Size of the area around the camera where shadows are drawn. Only used by the legacy rendering mode.',
    deprecated: true,
  },
  {
    ...pixels,
    name: 'distanceFromCamera',
    value: 1500,
    label: "Distance from layer's camera",
    description:
      'How far towards the sun objects can be and still cast shadows into the view. Objects farther than this do not cast shadows.',
    advanced: true,
  },
];

/**
 * The table is built anew at each call, since its units come from the library passed in. The texts
 * are in English there, and the translation function goes along with each effect to declareEffect.
 */
export function declareEffects(extension: PlatformExtension, vn: CoreLibrary, translate: Translate): void {
  // The script defaults to the key of the effect: AmbientLight includes the script AmbientLight
  // from the folder, while ToneMapping names ToneMappingEffect. A new effect therefore needs a
  // script only if its file is called differently. The common fields come after the spread row, so
  // a row can't override the dimension, the restriction to layers or the included files. Effects
  // are declared in the order of the table.
  for (const [name, { script = name, ...row }] of Object.entries(makeEffects(vn)))
    declareEffect(extension, translate, name, {
      ...row,
      dimension: '3D',
      isForLayersOnly: true,
      includeFiles: [`${folder}/${script}`],
    });
}
