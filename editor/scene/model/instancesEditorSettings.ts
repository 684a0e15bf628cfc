import { SafeExtractor } from '@foundation/SafeExtractor';

/** How a scene is looked at. Stored in the scene, external layout or variant, and saved with the project. */
export interface InstancesEditorSettings {
  grid: boolean;
  gridType: 'rectangular' | 'isometric';
  gridWidth: number;
  gridHeight: number;
  gridDepth: number;
  gridOffsetX: number;
  gridOffsetY: number;
  gridOffsetZ: number;
  /** 0xRRGGBB */
  gridColor: number;
  gridAlpha: number;
  snap: boolean;
  zoomFactor: number;
  windowMask: boolean;
  selectedLayer: string;
  gameEditorMode: 'instances-editor' | 'embedded-game';
}

/** The zoom at which a game window, or the area of a variant, takes 700 pixels. */
export const getInitialZoomFactor = (largerSide: number): number => (largerSide > 0 ? 700 / largerSide : 1);

/** Fills in what a stored record lacks. */
export function prepareInstancesEditorSettings(stored: unknown, largerSide: number): InstancesEditorSettings {
  const record = SafeExtractor.extractObject(stored) ?? {};
  const number = (name: keyof InstancesEditorSettings) => SafeExtractor.extractNumberProperty(record, name);
  return {
    grid: !!record['grid'],
    gridType: record['gridType'] === 'isometric' ? 'isometric' : 'rectangular',
    gridWidth: number('gridWidth') || 32,
    gridHeight: number('gridHeight') || 32,
    gridDepth: number('gridDepth') || 32,
    gridOffsetX: number('gridOffsetX') || 0,
    gridOffsetY: number('gridOffsetY') || 0,
    gridOffsetZ: number('gridOffsetZ') || 0,
    gridColor: number('gridColor') ?? 0x9eb4ff,
    gridAlpha: number('gridAlpha') ?? 0.8,
    snap: !!record['snap'],
    zoomFactor: Math.max(number('zoomFactor') || getInitialZoomFactor(largerSide), 0.01),
    windowMask: !!record['windowMask'],
    selectedLayer: SafeExtractor.extractStringProperty(record, 'selectedLayer') ?? '',
    gameEditorMode: record['gameEditorMode'] === 'embedded-game' ? 'embedded-game' : 'instances-editor',
  };
}
