/*
 * The saved form of a project, for the core library, which writes and reads it, and for the runtime, which plays it.
 *
 * Settings that are simple values stand in a record, with what a new item has: the library reads and stores each of
 * them, and the types follow. A game gets the same data without events and editor settings (`core/export/gameData.ts`).
 * What a file may leave out is optional.
 */
import type { JsonRecord } from '../serialization/json';

export type VariableType = 'string' | 'number' | 'boolean' | 'structure' | 'array';

export type VariableData = {
  name?: string;
  type?: string;
  value?: string | number | boolean;
  children?: VariableData[];
  folded?: boolean;
  persistentUuid?: string;
  hasMixedValues?: boolean;
};

export type EffectData = {
  name: string;
  effectType: string;
  enabled?: boolean;
  folded?: boolean;
  doubleParameters?: Record<string, number>;
  stringParameters?: Record<string, string>;
  booleanParameters?: Record<string, boolean>;
};

export type BehaviorData = {
  name: string;
  type: string;
  content?: BehaviorContent;
  /** False when players of one game keep its state for themselves. */
  synchronizedOverNetwork?: boolean;
};
/** The values of its properties. One that an older project lacks has its default. */
export type BehaviorContent = Readonly<JsonRecord>;

/** The members of each type of object are described where the type is implemented. */
export interface ObjectData {
  name: string;
  type: string;
  /** Stays the same when the object is renamed. */
  persistentUuid?: string;
  variables?: VariableData[];
  behaviors?: BehaviorData[];
  effects?: EffectData[];
  /** The values of its properties. */
  content?: object;
  /** Names of its resources, when it doesn't come with those of its scene. */
  usedResources?: { name: string }[];
  [member: string]: unknown;
}

/** In pixels of the image. */
export type PointData = { name: string; x: number; y: number };

/** An image of an animation. */
export type FrameData = {
  image: string;
  points?: PointData[];
  originPoint?: PointData;
  /** Automatic is the middle of the image. */
  centerPoint?: PointData & { automatic: boolean };
  /** Otherwise the whole image collides. */
  hasCustomCollisionMask?: boolean;
  customCollisionMask?: { x: number; y: number }[][];
};

export type DirectionData = {
  looping?: boolean;
  timeBetweenFrames?: number;
  sprites?: FrameData[];
  /** What an external image editor keeps there. */
  metadata?: string;
};

export type AnimationData = { name?: string; useMultipleDirections?: boolean; directions?: DirectionData[] };

export type ObjectGroupData = { name: string; objects: string[] };

/**
 * The settings that most instances have in common. They are only stored where they differ, since most of a big project
 * file is instances.
 */
export const usualInstance = {
  z: 0,
  rotationX: 0,
  rotationY: 0,
  flippedX: false,
  flippedY: false,
  flippedZ: false,
  opacity: 255,
  customDepth: false,
  depth: 0,
  keepRatio: true,
  hidden: false,
  /** In the editor, it can't be moved; when sealed, not even be selected. */
  locked: false,
  sealed: false,
};

/** The place in its object's list of the animation that an instance starts with. */
export const getInstanceAnimation = (instance: InstanceData | undefined): number =>
  instance?.numberProperties?.find(({ name }) => name === 'animation')?.value ?? 0;

export type InstanceData = Partial<typeof usualInstance> & {
  name: string;
  persistentUuid?: string;
  x?: number;
  y?: number;
  angle?: number;
  zOrder?: number;
  layer?: string;
  customSize?: boolean;
  width?: number;
  height?: number;
  numberProperties?: { name: string; value: number }[];
  stringProperties?: { name: string; value: string }[];
  initialVariables?: VariableData[];
  behaviorOverridings?: BehaviorData[];
};

export const newLayer = {
  /** `2d`, `3d` or `2d+3d`; an empty string means both. */
  renderingType: '',
  cameraType: 'perspective',
  defaultCameraBehavior: 'do-nothing',
  visibility: true,
  /** In the editor, its instances can't be selected. */
  locked: false,
  isLightingLayer: false,
  followBaseLayerCamera: false,
  ambientLightColorR: 200,
  ambientLightColorG: 200,
  ambientLightColorB: 200,
  camera3DNearPlaneDistance: 3,
  camera3DFarPlaneDistance: 10000,
  camera3DFieldOfView: 45,
  camera2DPlaneMaxDrawingDistance: 5000,
};

export type LayerData = Partial<typeof newLayer> & { name: string; effects?: EffectData[] };

export const newScene = {
  /** The window title while the scene plays. */
  title: '',
  /** Red, green (called so in files) and blue of the background. */
  r: 209,
  v: 209,
  b: 209,
  stopSoundsOnStartup: true,
  renderer3DWorldScale: 1,
  resourcesPreloading: 'inherit',
  resourcesUnloading: 'inherit',
};

export interface SceneData extends Partial<typeof newScene> {
  name: string;
  /** Its own, then the global ones. */
  objectsGroups?: ObjectGroupData[];
  variables?: VariableData[];
  objects?: ObjectData[];
  layers?: LayerData[];
  instances?: InstanceData[];
  behaviorsSharedData?: BehaviorData[];
  /** Names of the resources that the scene needs before it starts. */
  usedResources?: { name: string }[];
}

export interface ExternalLayoutData {
  name: string;
  associatedLayout?: string;
  instances?: InstanceData[];
}

export type ResourceData = {
  name: string;
  kind: string;
  file: string;
  /** JSON string of a record. */
  metadata?: string;
  /** Only images have it. */
  smoothed?: boolean;
  userAdded?: boolean;
  /** Where it came from, such as an asset pack. */
  origin?: { name: string; identifier: string };
};

export type PropertyData = {
  name: string;
  value?: string;
  type?: string;
  label?: string;
  description?: string;
  group?: string;
  extraInformation?: string[];
  choices?: { value: string; label?: string }[];
  unit?: string;
  hidden?: boolean;
  advanced?: boolean;
  deprecated?: boolean;
  hasImpactOnOtherProperties?: boolean;
};

export const newArea = { minX: 0, minY: 0, minZ: 0, maxX: 64, maxY: 64, maxZ: 64 };
export type Area3D = typeof newArea;

/** A variant of a custom object: its children and the area that they fill. */
export interface VariantData {
  name?: string;
  area?: Area3D;
  objects?: ObjectData[];
  layers?: LayerData[];
  instances?: InstanceData[];
  /** Names of its resources, for the in-game editor. */
  usedResources?: { name: string }[];
}

export interface CustomObjectTypeData {
  name: string;
  is3D?: boolean;
  isAnimatable?: boolean;
  isInnerAreaFollowingParentSize?: boolean;
  defaultVariant?: VariantData;
  variants?: VariantData[];
  propertyDescriptors?: PropertyData[];
}

export interface CustomBehaviorTypeData {
  name: string;
  propertyDescriptors?: PropertyData[];
  sharedPropertyDescriptors?: PropertyData[];
}

export interface ExtensionData {
  name: string;
  globalVariables?: VariableData[];
  sceneVariables?: VariableData[];
  eventsBasedObjects?: CustomObjectTypeData[];
  eventsBasedBehaviors?: CustomBehaviorTypeData[];
  namedEasings?: NamedEasingData[];
}

/** A curve from (0, 0) to (1, 1) by its two control points. */
export type NamedEasingData = { name: string; x1: number; y1: number; x2: number; y2: number };

export const newWatermark = {
  showWatermark: true,
  /** `top`, `bottom`, or one of the two with `-left` or `-right`. */
  placement: 'bottom-left',
};

/** Durations are in seconds, widths in pixels with 0 for none, colors 0xRRGGBB. */
export const newLoadingScreen = {
  showVarnothLogo: true,
  varnothLogoStyle: 'light',
  backgroundImageResourceName: '',
  backgroundColor: 0,
  backgroundFadeInDuration: 0.2,
  minDuration: 1.5,
  logoAndProgressFadeInDuration: 0.2,
  logoAndProgressLogoFadeInDelay: 0.2,
  showProgressBar: true,
  progressBarMinWidth: 40,
  progressBarMaxWidth: 200,
  progressBarWidthPercent: 30,
  progressBarHeight: 20,
  progressBarColor: 0xffffff,
};

export const newProject = {
  name: 'Project',
  description: '',
  version: '1.0.0',
  author: '',
  packageName: 'com.example.gamename',
  projectUuid: '',
  /** The id under which players' saves are stored, when later versions of the game got others. */
  savesOwner: '',
  /** The template that the project began as. */
  templateSlug: '',
  /** The engine's version at that time; empty if unknown. */
  initialVNVersion: '',
  /** Whether the project is saved as several files. */
  folderProject: false,
  latestCompilationDirectory: '',
  windowWidth: 800,
  windowHeight: 600,
  orientation: 'landscape',
  sizeOnStartupMode: 'adaptWidth',
  adaptGameResolutionAtRuntime: true,
  minFPS: 20,
  /** 0 for no limit. */
  maxFPS: 60,
  scaleMode: 'linear',
  pixelsRounding: false,
  antialiasingMode: 'MSAA',
  antialisingEnabledOnMobile: false,
  sceneResourcesPreloading: 'at-startup',
  sceneResourcesUnloading: 'never',
  effectsHiddenInEditor: false,
  playableWithKeyboard: false,
  playableWithGamepad: false,
  playableWithMobile: false,
  /** True in projects that are older than the better default. */
  useDeprecatedZeroAsDefaultZOrder: false,
  useDeprecatedZeroAsDefaultStringVariable: false,
};

/** The project settings that the running game needs. The rest is for editors, or records the project's origin. */
export const gameSettings = [
  'name',
  'packageName',
  'projectUuid',
  'savesOwner',
  'version',
  'author',
  'orientation',
  'windowWidth',
  'windowHeight',
  'sizeOnStartupMode',
  'adaptGameResolutionAtRuntime',
  'minFPS',
  'maxFPS',
  'scaleMode',
  'pixelsRounding',
  'antialiasingMode',
  'antialisingEnabledOnMobile',
  'sceneResourcesPreloading',
  'sceneResourcesUnloading',
  'useDeprecatedZeroAsDefaultZOrder',
  'useDeprecatedZeroAsDefaultStringVariable',
] as const satisfies readonly (keyof typeof newProject)[];

export type WatermarkData = Partial<typeof newWatermark>;
export type LoadingScreenData = Partial<typeof newLoadingScreen>;

export interface ProjectPropertiesData
  extends Partial<Pick<typeof newProject, (typeof gameSettings)[number]>> {
  loadingScreen?: LoadingScreenData;
  watermark?: WatermarkData;
  /** By extension, then by property. */
  extensionProperties?: Record<string, Record<string, string>>;
}

export interface GameData {
  properties?: ProjectPropertiesData;
  firstLayout?: string;
  variables?: VariableData[];
  objects?: ObjectData[];
  resources?: { resources?: ResourceData[] };
  layouts?: SceneData[];
  externalLayouts?: ExternalLayoutData[];
  eventsFunctionsExtensions?: ExtensionData[];
  namedEasings?: NamedEasingData[];
  /** Names of the resources that every scene needs. */
  usedResources?: { name: string }[];
}
