/** Gives an object the look of another one, on their saved records: what events and instances know of it stays. */

export interface ImageSize {
  width: number;
  height: number;
}

interface Point {
  x: number;
  y: number;
}
interface Frame {
  image: string;
  originPoint: Point;
  centerPoint: Point;
  points: Point[];
}
interface Animation {
  name: string;
  directions: { sprites: Frame[] }[];
}
interface ModelContent {
  width: number;
  height: number;
  depth: number;
  animations: { name: string }[];
  [property: string]: unknown;
}

/** As saved. Which fields there are depends on the type. */
export interface ObjectRecord {
  type: string;
  assetStoreId?: string;
  preScale?: number;
  animations?: Animation[];
  content?: ModelContent;
  [property: string]: unknown;
}

/** Every animation that events may name, with the other look, and then those that only the other object has. */
function mergeAnimations<Item extends { name: string }>(
  own: readonly Item[],
  others: readonly Item[],
  merge: (own: Item, other: Item) => Item,
): Item[] {
  const [first] = others;
  if (!first) return [...own];
  const names = own.map(({ name }) => name);
  return [
    ...own.map((animation) =>
      merge(animation, {
        ...(others.find(({ name }) => name === animation.name) ?? first),
        name: animation.name,
      }),
    ),
    ...others.filter(({ name }) => !names.includes(name)),
  ];
}

const isSize = (size: ImageSize | null): size is ImageSize => !!size && size.width > 0 && size.height > 0;

function swapSprite(own: ObjectRecord, other: ObjectRecord, from: ImageSize | null, to: ImageSize | null) {
  const [scaleX, scaleY] =
    isSize(from) && isSize(to) ? [to.width / from.width, to.height / from.height] : [1, 1];
  const scale = <Scaled extends Point>(point: Scaled): Scaled => ({
    ...point,
    x: point.x * scaleX,
    y: point.y * scaleY,
  });
  // The object is then shown about as large as before.
  const preScale = (own.preScale || 1) / Math.sqrt(scaleX * scaleY);
  const rounded = Math.round(preScale);
  return {
    ...own,
    assetStoreId: other.assetStoreId,
    preScale: preScale > 0.5 && Math.abs(preScale - rounded) < 0.001 ? rounded : preScale,
    animations: mergeAnimations(own.animations ?? [], other.animations ?? [], (animation, look) => {
      const points = animation.directions[0]?.sprites[0];
      const [direction] = look.directions;
      if (!direction) return look;
      const sprites = direction.sprites.map((frame) =>
        points
          ? {
              ...frame,
              originPoint: scale(points.originPoint),
              centerPoint: scale(points.centerPoint),
              points: points.points.map(scale),
            }
          : frame,
      );
      return { ...look, directions: [{ ...direction, sprites }] };
    }),
  };
}

const getVolume = ({ width, height, depth }: ModelContent): number => width * height * depth;

function swapModel(own: ObjectRecord, other: ObjectRecord): ObjectRecord {
  const { content: ownContent, ...rest } = own;
  if (!ownContent || !other.content) return own;
  const { originLocation, centerLocation } = ownContent;
  const { width, height, depth, animations } = other.content;
  const factor = Math.cbrt(getVolume(ownContent) / getVolume(other.content));
  // Without a volume there is nothing to compare.
  const scale = Number.isFinite(factor) && factor > 0 ? factor : 1;
  return {
    ...rest,
    assetStoreId: other.assetStoreId,
    content: {
      ...other.content,
      ...{ width: width * scale, height: height * scale, depth: depth * scale },
      ...{ originLocation, centerLocation },
      animations: mergeAnimations(ownContent.animations, animations, (_own, look) => look),
    },
  };
}

/** Null when the types differ. The sizes are those of the first images; null for an unknown one. */
export function swapLook(
  own: ObjectRecord,
  other: ObjectRecord,
  ownSize: ImageSize | null = null,
  otherSize: ImageSize | null = null,
): ObjectRecord | null {
  if (own.type !== other.type) return null;
  if (own.type === 'Sprite') return swapSprite(own, other, ownSize, otherSize);
  if (own.type === 'Scene3D::Model3DObject') return swapModel(own, other);
  const { name, type, persistentUuid, variables, behaviors, effects } = own;
  return { ...other, name, type, persistentUuid, variables, behaviors, effects };
}
