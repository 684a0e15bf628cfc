/**
 * Holds the values of the preset looks as plain data, for other code to turn into effects. `looks`
 * is checked with `satisfies`, so a missing or misspelt field is an error while the names stay
 * literal keys. `lookNames` lists these keys in the order in which they are written, so moving a
 * look also moves it in the editor's choice. Colours are red, green and blue from 0 to 255 with
 * semicolons between them.
 */
type EffectParameters = Record<string, number | string | boolean>;

export interface Look {
  /**
   * The four named fields are required, and the intersection lets a look add further ones, such as
   * `shadowSoftness: 3` in the foggy forest. The other lights have no such opening.
   */
  sun: { color: string; intensity: number; elevation: number; rotation: number } & EffectParameters;
  skyLight: { skyColor: string; groundColor: string; intensity: number };
  /** Its colour is also that of the horizon. */
  fog: { color: string; density: number };
  /** The top of the sky that is drawn when there is no image. */
  zenith: string;
  /** Nothing is to be seen of the sky, also of the layer's own. */
  isClosed?: boolean;
  /** How much the sky lights the objects. */
  environment: number;
  bloom: { strength: number; radius: number; threshold: number };
  /** Further effects of the 3D extension, by their role. */
  extras?: Partial<Record<ExtraRole, EffectParameters>>;
}
/**
 * A look names just those that it needs: Underground has three of them, the foggy forest one, and
 * a key outside this union doesn't compile.
 */
type ExtraRole = 'Ambient light' | 'Occlusion' | 'Saturation' | 'Contrast';

/**
 * Four looks share this one object, so code that wrote to the bloom of one would change the others
 * too.
 */
const softBloom = { strength: 0.2, radius: 0.5, threshold: 0.9 };

/**
 * Densities go from 0.00003 in the open looks to 0.00045 underground, which is fifteen times as
 * much. Underground has an `environment` of 0, so its objects get nothing from the sky, and an
 * ambient light is among its extras.
 */
export const looks = {
  'Clear day': {
    sun: { color: '255;245;225', intensity: 0.85, elevation: 35, rotation: -28 },
    skyLight: { skyColor: '190;215;255', groundColor: '150;110;100', intensity: 0.15 },
    fog: { color: '190;222;245', density: 0.00003 },
    zenith: '80;145;230',
    environment: 0.9,
    bloom: softBloom,
  },
  Sunset: {
    sun: { color: '255;190;130', intensity: 1.5, elevation: 14, rotation: -28 },
    skyLight: { skyColor: '255;200;205', groundColor: '150;110;100', intensity: 0.45 },
    fog: { color: '240;150;125', density: 0.00003 },
    zenith: '70;70;150',
    environment: 0.9,
    bloom: softBloom,
  },
  Night: {
    sun: { color: '205;212;255', intensity: 0.45, elevation: 35, rotation: -28 },
    skyLight: { skyColor: '175;180;225', groundColor: '150;110;100', intensity: 0.2 },
    fog: { color: '38;46;92', density: 0.00003 },
    zenith: '6;9;30',
    environment: 1,
    bloom: softBloom,
  },
  'Foggy forest': {
    isClosed: true,
    sun: { color: '240;245;215', intensity: 0.5, elevation: 50, rotation: -60, shadowSoftness: 3 },
    skyLight: { skyColor: '200;220;205', groundColor: '70;90;60', intensity: 0.25 },
    fog: { color: '165;185;170', density: 0.0004 },
    zenith: '190;205;200',
    environment: 0.7,
    bloom: softBloom,
    extras: { Saturation: { saturation: -0.15 } },
  },
  'Neon city': {
    sun: {
      color: '225;215;255',
      intensity: 1.1,
      elevation: 48,
      rotation: -120,
      shadowDistance: 2600,
      distanceFromCamera: 3000,
    },
    skyLight: { skyColor: '190;180;255', groundColor: '255;120;190', intensity: 0.4 },
    fog: { color: '96;36;128', density: 0.00022 },
    zenith: '14;8;44',
    environment: 0.9,
    bloom: { strength: 0.35, radius: 0.5, threshold: 0.8 },
  },
  Underground: {
    isClosed: true,
    sun: { color: '255;200;140', intensity: 0.3, elevation: 75, rotation: -60 },
    skyLight: { skyColor: '150;160;190', groundColor: '90;70;60', intensity: 0.3 },
    fog: { color: '16;13;14', density: 0.00045 },
    zenith: '6;5;8',
    environment: 0,
    bloom: { strength: 0.45, radius: 0.6, threshold: 0.7 },
    extras: {
      'Ambient light': { color: '255;235;210', intensity: 0.3 },
      Occlusion: { radius: 100, intensity: 3, quality: 'Performance' },
      Contrast: { contrast: 0.04 },
    },
  },
} satisfies Record<string, Look>;

export const lookNames = Object.keys(looks);
/** The prefix tells the 2D renderer that the effect isn't its own. */
export const skyEffectType = 'Scene3D::LookSky';
