/*
 * Builds a complete two-scene game by loading one JSON record into a new project. In `Level`,
 * touching a slime or falling sets `Lost`, which costs a life and either puts the hero back or
 * opens `End`; the flag sets `Won` and opens `End` too. `Lives`, `Score` and `Won` are project
 * variables because they must outlive the change of scene, while `Lost` belongs to `Level`.
 * Objects, images and behaviors are tied together by name alone.
 */
import type { Project } from '../project/Project';
import { ProjectHelper } from '../project/ProjectHelper';
import type { JsonRecord } from '../serialization/json';
import { drawing } from './drawing';
import { action, always, condition, event, not, once, otherwise, when } from './writeEvents';

/**
 * The body ends at y 38 (4 + 34), where the paths for the legs begin, so the hero's three pictures
 * differ only in `legs`.
 */
const face = (legs: string) =>
  `<rect x="6" y="4" width="28" height="34" rx="10" fill="#4f7cff"/><circle cx="26" cy="16" r="5" fill="#fff"/><circle cx="28" cy="16" r="2.5" fill="#123"/>${legs}`;
/**
 * Each key becomes the name of an image resource, and animations and the ground's texture refer to
 * it by that key. Renaming one means changing both places.
 */
const images: Record<string, string> = {
  stand: drawing(40, 48, face('<path d="M14 38v8M26 38v8" stroke="#26346b" stroke-width="6"/>')),
  step: drawing(40, 48, face('<path d="M14 38l-6 7M26 38l7 6" stroke="#26346b" stroke-width="6"/>')),
  jump: drawing(40, 48, face('<path d="M14 38l-4 4M26 38l-4 5" stroke="#26346b" stroke-width="6"/>')),
  ground: drawing(
    64,
    64,
    '<rect width="64" height="64" fill="#8a5a3b"/><rect width="64" height="16" fill="#5fb55f"/><path d="M0 16h64" stroke="#4a9a4a" stroke-width="3"/>',
  ),
  coin: drawing(
    28,
    28,
    '<circle cx="14" cy="14" r="12" fill="#ffc93c" stroke="#d99a1c" stroke-width="3"/><path d="M14 8v12" stroke="#d99a1c" stroke-width="3"/>',
  ),
  slime: drawing(
    44,
    30,
    '<path d="M2 30C2 10 10 2 22 2s20 8 20 28z" fill="#c94f7c"/><circle cx="15" cy="16" r="4" fill="#fff"/><circle cx="29" cy="16" r="4" fill="#fff"/>',
  ),
  flag: drawing(
    50,
    110,
    '<path d="M6 0v110" stroke="#eee" stroke-width="6"/><path d="M9 4l38 16-38 16z" fill="#ff7043"/>',
  ),
  hill: drawing(400, 200, '<path d="M0 200C100 20 280 0 400 200z" fill="#9fd3c7"/>'),
};

/**
 * `frames` are keys of `images`. `Walk` has two of them at 0.12 seconds each, so its cycle takes
 * 0.24 seconds.
 */
const animation = (name: string, ...frames: string[]): JsonRecord => ({
  name,
  directions: [{ looping: true, timeBetweenFrames: 0.12, sprites: frames.map((image) => ({ image })) }],
});
const sprite = (name: string, animations: JsonRecord[], more: JsonRecord = {}): JsonRecord => ({
  name,
  type: 'Sprite',
  animations,
  ...more,
});
const set = (name: string, operator: string, value: string) =>
  action('SetNumberVariable', name, operator, value);
/**
 * Adds the quotes itself, so pass the bare name: `Jump` becomes `"Jump"`. It has to be one of the
 * hero's animations.
 */
const animate = (name: string) =>
  action('AnimatableCapability::AnimatableBehavior::SetName', 'Hero', 'Animation', '=', `"${name}"`);
/**
 * Unlike `animate`, this takes a whole expression, so literal text needs quotes of its own.
 */
const write = (object: string, text: string) =>
  action('TextContainerCapability::TextContainerBehavior::SetValue', object, 'Text', '=', text);
const key = (name: string) => condition('KeyFromTextPressed', `"${name}"`);
/**
 * Completes the condition's type, so `IsFalling` gives `PlatformBehavior::IsFalling`. `Walking`
 * must stay the name of the hero's behavior in the level.
 */
const walker = (is: string) => condition(`PlatformBehavior::${is}`, 'Hero', 'Walking');
/**
 * Actions that follow name the same object, as in `Delete` for `Coin`, and rely on this condition
 * to narrow it to the ones touched.
 */
const touches = (object: string) => condition('Collision', 'Hero', object);

/**
 * Order matters. Jumping wins over walking, and standing is what remains. A stomp is tested before
 * a plain touch, so a falling hero scores 5 instead of losing; `SetCanJump` precedes the simulated
 * key because he is in the air. A slime with `Home` 800 turns back beyond 860 and below 740.
 * `once` keeps a loss from costing several lives while `Lost` stays 1. The nested events see the
 * reduced number: 2 lives become 1 and the hero returns to 80;300, then 1 becomes 0 and `End`
 * opens.
 */
const levelEvents: JsonRecord[] = [
  event('group', [], [], {
    name: 'How the hero looks',
    events: [
      when(
        [key('Left')],
        [action('FlippableCapability::FlippableBehavior::FlipX', 'Hero', 'Flippable', 'yes')],
      ),
      when(
        [key('Right')],
        [action('FlippableCapability::FlippableBehavior::FlipX', 'Hero', 'Flippable', 'no')],
      ),
      when([not(walker('IsOnFloor'))], [animate('Jump')]),
      otherwise([walker('IsMoving')], [animate('Walk')]),
      otherwise([], [animate('Stand')]),
    ],
  }),
  event('group', [], [], {
    name: 'Slimes',
    events: [
      event('forEach', [], [action('SetX', 'Slime', '+', 'Slime.Speed * TimeDelta()')], {
        object: 'Slime',
        events: [
          when(
            [condition('X', 'Slime', '>', 'Slime.Home + 60')],
            [action('SetNumberObjectVariable', 'Slime', 'Speed', '=', '-80')],
          ),
          when(
            [condition('X', 'Slime', '<', 'Slime.Home - 60')],
            [action('SetNumberObjectVariable', 'Slime', 'Speed', '=', '80')],
          ),
        ],
      }),
      when(
        [touches('Slime'), walker('IsFalling')],
        [
          action('Delete', 'Slime'),
          set('Score', '+', '5'),
          action('PlatformBehavior::SetCanJump', 'Hero', 'Walking'),
          action('PlatformBehavior::SimulateJumpKey', 'Hero', 'Walking'),
        ],
      ),
      otherwise([touches('Slime')], [set('Lost', '=', '1')]),
    ],
  }),
  when([touches('Coin')], [action('Delete', 'Coin'), set('Score', '+', '1')]),
  when([condition('Y', 'Hero', '>', '700')], [set('Lost', '=', '1')]),
  when(
    [condition('NumberVariable', 'Lost', '=', '1'), once()],
    [set('Lives', '-', '1')],
    when([condition('NumberVariable', 'Lives', '<=', '0')], [action('Scene', '"End"')]),
    otherwise([], [action('SetPosition', 'Hero', '80', '300'), set('Lost', '=', '0')]),
  ),
  when([touches('Flag')], [set('Won', '=', '1'), action('Scene', '"End"')]),
  always(
    action('CentreCamera', 'Hero'),
    action('FixCamera', '0', '0', '2400', '600'),
    write('ScoreText', '"Coins " + ToString(Score) + "   Lives " + ToString(Lives)'),
  ),
];

/**
 * Starts out empty; the events of the scene fill it through `write`.
 */
const text = (name: string, size: number): JsonRecord => ({
  name,
  type: 'TextObject::Text',
  content: {
    text: '',
    characterSize: size,
    color: '255;255;255',
    isOutlineEnabled: true,
    outlineThickness: 4,
    outlineColor: '30;40;70',
  },
});
/**
 * Marks `Ground` as something the hero's platformer behavior can stand on.
 */
const platform = { name: 'Platform', type: 'PlatformBehavior::PlatformBehavior' };
/**
 * `customSize` makes the instance use this width and height instead of the object's 64 by 64. The
 * two long pieces cover 0 to 1300 and 1440 to 2400, which leaves a gap of 140 to fall through and
 * ends where the camera's limit does.
 */
const ground = (x: number, y: number, width: number, height = 64) => ({
  name: 'Ground',
  x,
  y,
  width,
  height,
  customSize: true,
});

/** A small game as users make one: run, jump, collect, stomp on slimes, and reach the flag. */
export function makeSmallPlatformer(): Project {
  // Does not initialize the platforms itself, as `buildRichProject` does, so a caller that needs
  // them has to do that first.
  const project = ProjectHelper.createNewVNRTProject();
  // Positions depend on each other. The ground's top is at 500, so the slime, 30 high, is at 470
  // and the flag, 110 high, at 390. Coins with x from 300 up to 500 hang at 330 over the ledge,
  // which spans 260 to 452; the others, such as 220 or 1700, are at 450. The slime's `Home` must
  // equal its x, or it would patrol around another spot. `ScoreText` is on `HUD`, apart from the
  // layer whose camera follows the hero.
  project.load({
    properties: { name: 'Coin hill', windowWidth: 800, windowHeight: 600, sizeOnStartupMode: '' },
    resources: { resources: Object.entries(images).map(([name, file]) => ({ kind: 'image', name, file })) },
    variables: [
      { name: 'Lives', type: 'number', value: 2 },
      { name: 'Score', type: 'number', value: 0 },
      { name: 'Won', type: 'number', value: 0 },
    ],
    layouts: [
      {
        name: 'Level',
        ...{ r: 140, v: 205, b: 240 },
        variables: [{ name: 'Lost', type: 'number', value: 0 }],
        objects: [
          sprite(
            'Hero',
            [animation('Stand', 'stand'), animation('Walk', 'stand', 'step'), animation('Jump', 'jump')],
            {
              behaviors: [
                {
                  name: 'Walking',
                  type: 'PlatformBehavior::PlatformerObjectBehavior',
                  content: { maxSpeed: 260 },
                },
              ],
            },
          ),
          {
            name: 'Ground',
            type: 'TiledSpriteObject::TiledSprite',
            content: { texture: 'ground', width: 64, height: 64 },
            behaviors: [platform],
          },
          sprite('Coin', [animation('', 'coin')]),
          sprite('Slime', [animation('', 'slime')], {
            variables: [
              { name: 'Speed', type: 'number', value: 80 },
              { name: 'Home', type: 'number', value: 0 },
            ],
          }),
          sprite('Flag', [animation('', 'flag')]),
          sprite('Hill', [animation('', 'hill')]),
          text('ScoreText', 28),
        ],
        layers: [{ name: '' }, { name: 'HUD' }],
        instances: [
          ...[100, 600, 1250, 1900].map((x) => ({ name: 'Hill', x, y: 300, zOrder: -1 })),
          ground(0, 500, 1300, 128),
          ground(1440, 500, 960, 128),
          ground(260, 380, 192),
          ...[300, 340, 380, 180, 220, 1700, 1750].map((x) => ({
            name: 'Coin',
            x,
            y: x >= 300 && x < 500 ? 330 : 450,
            zOrder: 1,
          })),
          {
            name: 'Slime',
            x: 800,
            y: 470,
            zOrder: 2,
            initialVariables: [{ name: 'Home', type: 'number', value: 800 }],
          },
          { name: 'Flag', x: 2000, y: 390 },
          { name: 'Hero', x: 80, y: 300, zOrder: 3 },
          { name: 'ScoreText', x: 20, y: 16, layer: 'HUD' },
        ],
        events: levelEvents,
      },
      {
        name: 'End',
        ...{ r: 38, v: 52, b: 107 },
        objects: [text('Message', 56)],
        layers: [{ name: '' }],
        instances: [{ name: 'Message', x: 180, y: 240 }],
        events: [
          when(
            [condition('NumberVariable', 'Won', '=', '1')],
            [write('Message', '"You won!  Coins: " + ToString(Score)')],
          ),
          otherwise([], [write('Message', '"Game over"')]),
        ],
      },
    ],
  });
  return project;
}
