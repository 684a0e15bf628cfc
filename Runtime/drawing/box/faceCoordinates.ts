export interface Vector {
  x: number;
  y: number;
  z: number;
}

/** The texture coordinates of a 3D box. */
export interface FaceOptions {
  /** What the top of the images of the sides touches: the top face (Y) or the front face (Z). */
  orientation: string;
  /** What the top of the back face's image touches: the bottom face (X) or the top face (Y). */
  backOrientation: string;
}

/** By the faces of the geometry: toward +X, -X, +Y (down), -Y, +Z (the viewer), -Z. */
export type FaceIndex = 0 | 1 | 2 | 3 | 4 | 5;

/** The UV in an image that covers its face once, for a corner of a box that reaches from -0.5 to 0.5. */
export function getStretchedCoordinates(
  face: FaceIndex,
  { x, y, z }: Vector,
  { orientation, backOrientation }: FaceOptions,
): [u: number, v: number] {
  const isY = orientation === 'Y';
  switch (face) {
    case 0:
      return isY ? [0.5 - z, 0.5 - y] : [0.5 - y, z + 0.5];
    case 1:
      return isY ? [z + 0.5, 0.5 - y] : [y + 0.5, z + 0.5];
    case 2:
      return [x + 0.5, z + 0.5];
    case 3:
      return isY ? [x + 0.5, 0.5 - z] : [0.5 - x, z + 0.5];
    case 4:
      return [x + 0.5, 0.5 - y];
    case 5:
      return backOrientation === 'X' ? [x + 0.5, y + 0.5] : [0.5 - x, 0.5 - y];
  }
}

/** The same for an image that is repeated at its own size, from the corner where a stretched one starts. */
export function getTiledCoordinates(
  face: FaceIndex,
  { x, y, z }: Vector,
  { orientation, backOrientation }: FaceOptions,
  size: Vector,
  image: { width: number; height: number },
): [u: number, v: number] {
  const isY = orientation === 'Y';
  const along = (length: number, imageLength: number, part: number) => (length / imageLength) * part;
  const { width, height } = image;
  switch (face) {
    case 0:
      return isY
        ? [-along(size.z, width, z - 0.5), -along(size.y, height, y + 0.5)]
        : [-along(size.y, width, y - 0.5), along(size.z, height, z - 0.5)];
    case 1:
      return isY
        ? [along(size.z, width, z + 0.5), -along(size.y, height, y + 0.5)]
        : [along(size.y, width, y + 0.5), along(size.z, height, z - 0.5)];
    case 2:
      return [along(size.x, width, x + 0.5), along(size.z, height, z - 0.5)];
    case 3:
      return isY
        ? [along(size.x, width, x + 0.5), -along(size.z, height, z + 0.5)]
        : [-along(size.x, width, x - 0.5), along(size.z, height, z - 0.5)];
    case 4:
      return [along(size.x, width, x + 0.5), -along(size.y, height, y + 0.5)];
    case 5:
      return backOrientation === 'X'
        ? [along(size.x, width, x + 0.5), along(size.y, height, y - 0.5)]
        : [-along(size.x, width, x - 0.5), -along(size.y, height, y + 0.5)];
  }
}
