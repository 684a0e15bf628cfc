/*
 * Supplies a ready-made scene as a JSON record and a function that loads such scenes into a
 * project. The two belong together: objects of the scene use the image `square`, which
 * `fillProject` adds as a resource. Callers pass their own events to `stage` and can record
 * outcomes in its variables.
 */
import type { Project } from '../project/Project';
import type { JsonRecord } from '../serialization/json';
import { drawing } from './drawing';

/**
 * The name may be blank, as for the children of `List`. Coins use this twice: the object's `Value`
 * is 0, and each instance overrides it, so the coin worth 2 is at x 200.
 */
const number = (name: string, value = 0) => ({ name, type: 'number', value });
const text = (name: string, value = '') => ({ name, type: 'string', value });
const box = (name: string, ...variables: JsonRecord[]): JsonRecord => ({
  name,
  type: 'TiledSpriteObject::TiledSprite',
  content: { texture: 'square', width: 10, height: 10 },
  variables,
});
/**
 * Does not loop. `Walk` repeats one image, so its two frames look alike and differ only in their
 * index.
 */
const animation = (name: string, ...images: string[]) => ({
  name,
  directions: [{ looping: false, timeBetweenFrames: 0.1, sprites: images.map((image) => ({ image })) }],
});

/**
 * A scene for small games: a hero at 0;0, three coins below it in a row, worth 1, 2 and 3, and a rock. The group
 * `Things` has the coins and the rock.
 */
export const stage = (name: string, events: JsonRecord[]): JsonRecord => ({
  name,
  events,
  variables: [
    number('Result'),
    text('Log'),
    { name: 'Flag', type: 'boolean', value: false },
    { name: 'List', type: 'array', children: [number('', 10), number('', 20), number('', 30)] },
    { name: 'Box', type: 'structure', children: [number('a', 1), number('b', 2)] },
  ],
  objects: [
    {
      name: 'Hero',
      type: 'Sprite',
      animations: [animation('Idle', 'square'), animation('Walk', 'square', 'square')],
      variables: [number('Health', 5)],
      behaviors: [
        {
          name: 'Walking',
          type: 'TopDownMovementBehavior::TopDownMovementBehavior',
          content: { maxSpeed: 100 },
        },
      ],
    },
    box('Coin', number('Value'), text('Owner')),
    box('Rock', number('Value', 10)),
    { name: 'Label', type: 'TextObject::Text', content: { text: 'Hello' } },
  ],
  objectsGroups: [{ name: 'Things', objects: ['Coin', 'Rock'] }],
  layers: [{ name: '' }, { name: 'Sky' }],
  instances: [
    { name: 'Hero', x: 0, y: 0 },
    ...[1, 2, 3].map((value) => ({
      name: 'Coin',
      x: value * 100,
      y: 100,
      initialVariables: [number('Value', value)],
    })),
    { name: 'Rock', x: 0, y: 300 },
    { name: 'Label', x: 400, y: 0 },
  ],
});

/** What all scenes share. */
export function fillProject(project: Project, layouts: JsonRecord[], more: JsonRecord = {}): void {
  // `more` is spread last and replaces whole entries instead of merging them: passing `variables`
  // drops `Best`, and passing `resources` drops `square`, which the objects of `stage` need.
  project.load({
    resources: {
      resources: [{ kind: 'image', name: 'square', file: drawing(32, 32, '<rect width="32" height="32"/>') }],
    },
    variables: [number('Best', 7)],
    layouts,
    ...more,
  });
}
