/*
 * Turns short calls into the JSON records that make up a project: objects, instances, behaviors,
 * events and the tree of objects in the editor. The builders that take behaviors copy the list
 * into the record, so a caller's array isn't shared with it. Sizes and collision masks come from
 * the table of pictures, which is also where image checks its names. centeredText builds on text
 * and anchored, and anchored in turn returns a behavior record.
 */
import type { JsonRecord } from '@core/serialization/json';
import { quietComment } from '@core/tables/quietComments';
import { event } from '@core/testing/writeEvents';
import { pictures } from './art';

/* Shorthands for the records of projects. Resources are named like their files. */

export const image = (name: string): string => {
  // A misspelled picture name stops the build of the records here. The paths of sounds and music
  // are put together without such a lookup.
  if (!pictures[name]) throw new Error(`There is no picture "${name}".`);
  return `assets/${name}.png`;
};
export const sound = (name: string): string => `assets/sfx/${name}.ogg`;
export const musicFile = (name: string): string => `assets/music/${name}.m4a`;
const font = 'assets/fredoka.woff2';

/** The hit box of an image, as insets on the left, top, right and bottom. */
type Mask = readonly [left: number, top: number, right: number, bottom: number];

export interface Frames {
  readonly images: readonly string[];
  /** Seconds for each image. */
  readonly every?: number;
  /**
   * When true, the animation stops after its last image instead of looping.
   */
  readonly once?: boolean;
}

const frame = (name: string, mask?: Mask): JsonRecord => {
  const file = image(name);
  if (!mask) return { image: file };
  // The picture exists at this point, since image has thrown otherwise.
  const { width, height } = pictures[name]!;
  // Right and bottom count inward from the far edges, so they are subtracted from the size. With a
  // mask of [10, 5, 10, 0], a picture of 100 by 80 gets a box from (10, 5) to (90, 80).
  const [left, top, right, bottom] = [mask[0], mask[1], width - mask[2], height - mask[3]];
  return {
    image: file,
    hasCustomCollisionMask: true,
    customCollisionMask: [
      [
        { x: left, y: top },
        { x: right, y: top },
        { x: right, y: bottom },
        { x: left, y: bottom },
      ],
    ],
  };
};

interface More {
  readonly mask?: Mask;
  readonly variables?: Readonly<Record<string, number | string | boolean>>;
  readonly behaviors?: readonly JsonRecord[];
}

/**
 * The JavaScript type of a value decides the type of the variable: 3 makes a 'number', while '3'
 * makes a 'string'.
 */
export const variables = (values: More['variables'] = {}): JsonRecord[] =>
  Object.entries(values).map(([name, value]) => ({ name, type: typeof value, value }));

export const behavior = (name: string, type: string, content: JsonRecord = {}): JsonRecord => ({
  name,
  type,
  content,
});

/** An object with one animation, or several by name. */
export function sprite(
  name: string,
  animations: string | Readonly<Record<string, string | Frames>>,
  { mask, variables: values, behaviors = [] }: More = {},
): JsonRecord {
  const named = typeof animations === 'string' ? { '': animations } : animations;
  return {
    name,
    type: 'Sprite',
    variables: variables(values),
    behaviors: [...behaviors],
    animations: Object.entries(named).map(([animation, content]) => {
      // With the default of 0.1 seconds, four images last 0.4 seconds. One mask serves all images,
      // but its insets are applied to each image's own size.
      const {
        images,
        every = 0.1,
        once = false,
      } = typeof content === 'string' ? { images: [content] } : content;
      return {
        name: animation,
        directions: [
          {
            looping: !once,
            timeBetweenFrames: every,
            sprites: images.map((picture) => frame(picture, mask)),
          },
        ],
      };
    }),
  };
}

export const tiled = (name: string, picture: string, behaviors: readonly JsonRecord[] = []): JsonRecord => {
  const { width, height } = pictures[picture]!;
  return {
    name,
    type: 'TiledSpriteObject::TiledSprite',
    content: { texture: image(picture), width, height },
    behaviors: [...behaviors],
  };
};

/**
 * The given content is spread last, so it replaces any default of the same name, even the font.
 */
export const text = (
  name: string,
  content: JsonRecord,
  behaviors: readonly JsonRecord[] = [],
): JsonRecord => ({
  name,
  type: 'TextObject::Text',
  content: {
    font,
    characterSize: 32,
    color: '255;255;255',
    isOutlineEnabled: true,
    outlineColor: '43;42;76',
    outlineThickness: 5,
    ...content,
  },
  behaviors: [...behaviors],
});

export const particles = (name: string, content: JsonRecord): JsonRecord => ({
  name,
  type: 'ParticleSystem::ParticleEmitter',
  content: { additive: false, ...content },
});

/** Keeps an object at edges of the window, whatever the shape of the screen. */
export const anchored = (
  ...edges: ('Left' | 'Right' | 'Top' | 'Bottom' | 'Stretched' | 'Center')[]
): JsonRecord => {
  const content: JsonRecord = {};
  // An edge ties both sides of its axis to the same place, so the object moves without changing
  // size; only 'Stretched' ties its two sides to different edges. On one axis the last edge wins:
  // 'Left' with 'Top' sets both axes, but 'Left' followed by 'Center' ends up centered.
  for (const edge of edges) {
    if (edge === 'Left' || edge === 'Right')
      Object.assign(content, { leftEdgeAnchor: `Window${edge}`, rightEdgeAnchor: `Window${edge}` });
    else if (edge === 'Stretched')
      Object.assign(content, { leftEdgeAnchor: 'WindowLeft', rightEdgeAnchor: 'WindowRight' });
    else if (edge === 'Center')
      Object.assign(content, { leftEdgeAnchor: 'WindowCenter', rightEdgeAnchor: 'WindowCenter' });
    else Object.assign(content, { topEdgeAnchor: `Window${edge}`, bottomEdgeAnchor: `Window${edge}` });
  }
  return behavior('Anchor', 'AnchorBehavior::AnchorBehavior', content);
};

/** A text that stays in the middle of the window, and as far from that edge as it is placed. */
export const centeredText = (
  edge: 'Top' | 'Bottom',
  name: string,
  characterSize: number,
  content = '',
  color = '255;255;255',
): JsonRecord =>
  text(name, { text: content, characterSize, textAlignment: 'center', color }, [anchored('Center', edge)]);

/**
 * A width in the extra values is what adds customSize, so a size of one's own has to include it.
 * The extra values come last and can replace anything before them.
 */
export const instance = (name: string, x: number, y: number, more: JsonRecord = {}): JsonRecord => ({
  name,
  x,
  y,
  ...(more['width'] === undefined ? {} : { customSize: true }),
  ...more,
});

export const group = (name: string, ...events: JsonRecord[]): JsonRecord =>
  event('group', [], [], { name, events });
export const comment = (content: string): JsonRecord =>
  event('comment', [], [], { comment: content, ...quietComment });
export const link = (target: string): JsonRecord => event('link', [], [], { target });

/** The list of objects in the editor, whose folders start closed. */
export const inFolders = (
  loose: readonly string[],
  folders: Readonly<Record<string, readonly string[]>>,
): JsonRecord => {
  const list = (names: readonly string[]) => names.map((objectName) => ({ objectName }));
  const closed = Object.entries(folders).map(([folderName, names]) => ({
    folderName,
    children: list(names),
  }));
  return { children: [...list(loose), ...closed] };
};
