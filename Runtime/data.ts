/**
 * The data of a game, as the exporter writes it: the saved form of the project, without its events and editor
 * settings. What a file may leave out is optional.
 */

export type VariableType = 'string' | 'number' | 'boolean' | 'structure' | 'array';

export interface VariableData {
  name?: string;
  type?: string;
  value?: string | number | boolean;
  children?: VariableData[];
}

export interface EffectData {
  name: string;
  effectType: string;
  enabled?: boolean;
  doubleParameters?: Record<string, number>;
  stringParameters?: Record<string, string>;
  booleanParameters?: Record<string, boolean>;
}

export interface BehaviorData {
  name: string;
  type: string;
  content?: BehaviorContent;
}
/** The values of its properties. One that an older project lacks has its default. */
export type BehaviorContent = Readonly<Record<string, unknown>>;

/** The members of each type of object are described where the type is implemented. */
export interface ObjectData {
  name: string;
  type: string;
  variables?: VariableData[];
  behaviors?: BehaviorData[];
  effects?: EffectData[];
  /** The values of its properties. */
  content?: object;
  /** Names of its resources, when it doesn't come with those of its scene. */
  usedResources?: { name: string }[];
  [member: string]: unknown;
}

export interface InstanceData {
  name: string;
  persistentUuid?: string;
  x?: number;
  y?: number;
  z?: number;
  angle?: number;
  rotationX?: number;
  rotationY?: number;
  zOrder?: number;
  layer?: string;
  customSize?: boolean;
  width?: number;
  height?: number;
  customDepth?: boolean;
  depth?: number;
  opacity?: number;
  flippedX?: boolean;
  flippedY?: boolean;
  flippedZ?: boolean;
  hidden?: boolean;
  /** In the editor, it can't be moved; when sealed, not even be selected. */
  locked?: boolean;
  sealed?: boolean;
  numberProperties?: { name: string; value: number }[];
  stringProperties?: { name: string; value: string }[];
  initialVariables?: VariableData[];
  behaviorOverridings?: BehaviorData[];
}

export interface LayerData {
  name: string;
  visibility?: boolean;
  /** Only the in-game editor heeds it. */
  isLocked?: boolean;
  renderingType?: string;
  defaultCameraBehavior?: string;
  cameraType?: string;
  camera3DFieldOfView?: number;
  camera3DNearPlaneDistance?: number;
  camera3DFarPlaneDistance?: number;
  camera2DPlaneMaxDrawingDistance?: number;
  isLightingLayer?: boolean;
  followBaseLayerCamera?: boolean;
  ambientLightColorR?: number;
  ambientLightColorG?: number;
  ambientLightColorB?: number;
  effects?: EffectData[];
}

export interface SceneData {
  name: string;
  /** The window title while the scene plays. */
  title?: string;
  /** The background colour: red, green, blue. */
  r?: number;
  v?: number;
  b?: number;
  stopSoundsOnStartup?: boolean;
  resourcesPreloading?: string;
  resourcesUnloading?: string;
  renderer3DWorldScale?: number;
  /** Its own, then the global ones. */
  objectsGroups?: { name: string; objects: string[] }[];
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

export interface ResourceData {
  name: string;
  kind: string;
  file: string;
  /** JSON string of a record. */
  metadata?: string;
  smoothed?: boolean;
  [member: string]: unknown;
}

export interface PropertyData {
  name: string;
  value?: string;
  type?: string;
  choices?: { value: string }[];
}

export interface Area3D {
  minX: number;
  minY: number;
  minZ: number;
  maxX: number;
  maxY: number;
  maxZ: number;
}

/** A variant of a custom object: its children and the area that they fill. */
export interface VariantData {
  name?: string;
  area?: Area3D;
  objects?: ObjectData[];
  layers?: LayerData[];
  instances?: InstanceData[];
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
export interface NamedEasingData {
  name: string;
  x1: number;
  y1: number;
  x2: number;
  y2: number;
}

export interface WatermarkData {
  showWatermark?: boolean;
  /** Such as `bottom-left`. */
  placement?: string;
}

export interface LoadingScreenData {
  showVarnothLogo?: boolean;
  varnothLogoStyle?: string;
  backgroundColor?: number;
  backgroundImageResourceName?: string;
  backgroundFadeInDuration?: number;
  showProgressBar?: boolean;
  progressBarMinWidth?: number;
  progressBarMaxWidth?: number;
  progressBarWidthPercent?: number;
  progressBarHeight?: number;
  progressBarColor?: number;
  minDuration?: number;
  logoAndProgressFadeInDuration?: number;
  logoAndProgressLogoFadeInDelay?: number;
}

export interface ProjectPropertiesData {
  name?: string;
  packageName?: string;
  projectUuid?: string;
  version?: string;
  author?: string;
  orientation?: string;
  windowWidth?: number;
  windowHeight?: number;
  sizeOnStartupMode?: string;
  adaptGameResolutionAtRuntime?: boolean;
  minFPS?: number;
  maxFPS?: number;
  scaleMode?: string;
  pixelsRounding?: boolean;
  antialiasingMode?: string;
  antialisingEnabledOnMobile?: boolean;
  useDeprecatedZeroAsDefaultStringVariable?: boolean;
  useDeprecatedZeroAsDefaultZOrder?: boolean;
  sceneResourcesPreloading?: string;
  sceneResourcesUnloading?: string;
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
