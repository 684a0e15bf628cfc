import type { InstanceData } from '@core/tables/savedFormat';

export type * from '@core/tables/raycasts';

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
