/** A point of a model's box, as fractions of its size. Null means the model's own origin. */
export type ModelLocation = readonly [x: number | null, y: number | null, z: number | null];

export const modelOrigin: ModelLocation = [null, null, null];

export const modelLocations: Record<string, ModelLocation> = {
  ModelOrigin: modelOrigin,
  ObjectCenter: [0.5, 0.5, 0.5],
  CenteredOnZ: [null, null, 0.5],
  BottomCenterZ: [0.5, 0.5, 0],
  BottomCenterY: [0.5, 1, 0.5],
  TopLeft: [0, 0, 0],
};
