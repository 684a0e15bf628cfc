import type { InstanceData } from '../data';

/** What is edited: a scene, an external layout on its scene, or a variant of a custom object. */
export interface EditedLocation {
  sceneName: string | null;
  externalLayoutName: string | null;
  /** `Extension::Object` */
  eventsBasedObjectType: string | null;
  /** Empty for the default variant. */
  eventsBasedObjectVariantName: string | null;
}

/** The part of the frame that no panel of the editor covers, as fractions of its width and height. */
export interface VisibleScreenArea {
  minX: number;
  minY: number;
  maxX: number;
  maxY: number;
}

export interface InstancesEditorSettings {
  grid?: boolean;
  snap?: boolean;
  gridWidth?: number;
  gridHeight?: number;
  gridDepth?: number;
  gridOffsetX?: number;
  gridOffsetY?: number;
  gridOffsetZ?: number;
  /** 0xRRGGBB */
  gridColor?: number;
  gridAlpha?: number;
}

export interface RaycastRequest {
  rays: { from: number[]; to: number[]; excludedInstanceUuid?: string }[];
  /** `2d` looks for 2D objects along the ground, `3d` for the others. */
  mode: '2d' | '3d';
  /** All objects when null. */
  includedObjectNames: string[] | null;
  excludedObjectNames: string[];
  excludedInstanceUuids: string[];
}
export interface RaycastHit {
  x: number;
  y: number;
  z: number;
  objectName: string;
  instanceUuid: string;
}

/** What the editor has to change in the project. */
export interface InstanceChanges {
  updatedInstances: (InstanceData & { defaultWidth: number; defaultHeight: number; defaultDepth: number })[];
  selectedInstances: {
    persistentUuid: string;
    defaultWidth: number;
    defaultHeight: number;
    defaultDepth: number;
  }[];
  removedInstances: { persistentUuid: string }[];
  addedInstances: InstanceData[];
  /** The selection came from the editor, which only wants to know the sizes. */
  isSendingBackSelectionForDefaultSize: boolean;
  objectNameToEdit?: string;
}
