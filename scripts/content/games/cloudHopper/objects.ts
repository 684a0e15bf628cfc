/*
 * Defines the objects that the levels and message scenes use, with their pictures, collision
 * masks, variables and behaviors. Small helpers build what several objects have in common, and the
 * exported lists of names become object groups on which the rules act. The rules address
 * animations such as "Flat" or "Hurt", variables such as StartX and the behavior "Running" by
 * name, so a name changed here must change there too. The default controls of the hero are off
 * because the rules simulate its keys, from the keyboard as well as from the buttons on the
 * screen.
 */
import type { JsonRecord } from '@core/serialization/json';
import { anchored, behavior, type Frames, particles, sprite, text, tiled } from '../../records';

/**
 * A "JumpThru" platform, used for bridges and clouds, lets the hero jump up through it and land on
 * top. The plain "Platform" of the door blocks the way from the side as well.
 */
const platform = (platformType: string) =>
  behavior('Platform', 'PlatformBehavior::PlatformBehavior', { platformType });
/**
 * Takes the pictures name_a and name_b, so both must exist: "slime" needs slime_a and slime_b. The
 * time is in seconds for each picture, so the mouse with 0.1 steps twice as fast as the default.
 */
const twoFrames = (name: string, every = 0.2): Frames => ({ images: [`${name}_a`, `${name}_b`], every });

/** Enemies that walk, and that one can jump on. */
const walker = (name: string, picture: string, speed: number, top: number, every = 0.2): JsonRecord =>
  sprite(
    name,
    { Walk: twoFrames(picture, every), Flat: `${picture}_flat` },
    { mask: [8, top, 8, 2], variables: { Speed: speed, Direction: -1, IsFlat: false } },
  );

/**
 * The size is the end of the picture name. An empty one gives character_green_cheer for the hero,
 * and "_large" gives character_green_cheer_large for the portrait.
 */
const twoCheers = (size: string): Frames => ({
  images: [`character_green_cheer${size}`, `character_green_front${size}`],
  every: 0.25,
});

/**
 * Keeps the hearts, coins and stars in the corner when the size of the screen changes.
 */
const atTopLeft = [anchored('Left', 'Top')];
const hud = { characterSize: 34 };

/**
 * The rules move these by Direction * Speed and skip those with IsFlat, so a new name here needs
 * these three variables and the animation "Flat". An object made by walker has them all. Direction
 * starts at -1, which is to the left.
 */
export const walkers = ['Slime', 'Snail', 'Frog', 'Mouse', 'Ladybug', 'Worm'];
/**
 * The bee can be beaten like the walkers, as it has IsFlat and "Flat" too. It is not one of them
 * because it has no Speed or Direction: the rules swing it around its first place.
 */
export const enemies = [...walkers, 'Bee'];
/**
 * These hurt on each touch, even from above. They have no IsFlat, so they must not be among the
 * enemies, whose rules ask for it.
 */
export const dangers = ['Spikes', 'Cactus', 'Saw', 'Fish'];

/** What all levels share. */
export const objects: readonly JsonRecord[] = [
  sprite(
    'Hero',
    {
      Idle: { images: ['character_green_idle_a', 'character_green_idle_b'], every: 0.45 },
      Run: {
        images: ['a', 'b', 'c', 'd'].map((step) => `character_green_walk_${step}`),
        every: 0.085,
      },
      Jump: 'character_green_jump',
      Fall: 'character_green_fall',
      Hurt: 'character_green_hit',
      Cheer: twoCheers(''),
    },
    {
      mask: [22, 20, 22, 2],
      behaviors: [
        behavior('Running', 'PlatformBehavior::PlatformerObjectBehavior', {
          maxSpeed: 330,
          acceleration: 2000,
          deceleration: 2600,
          jumpSpeed: 720,
          jumpSustainTime: 0.13,
          gravity: 1900,
          maxFallingSpeed: 950,
          useDefaultControls: false,
        }),
      ],
    },
  ),
  tiled('Bridge', 'bridge', [platform('JumpThru')]),
  sprite('Cloud', 'cloud', {
    mask: [8, 12, 8, 20],
    variables: { StartX: 0, Range: 0 },
    behaviors: [platform('JumpThru')],
  }),
  sprite('Mushroom', { Ready: 'mushroom_red', Pressed: 'mushroom_red_down' }, { mask: [6, 8, 6, 8] }),
  sprite('Lamp', { Off: 'lamp_off', On: 'lamp_on' }),
  sprite('Flag', { '': twoFrames('flag', 0.3) }),
  sprite('Sign', 'sign'),
  sprite('Door', 'door', { behaviors: [platform('Platform')] }),

  sprite('Coin', { '': { images: ['coin_gold', 'coin_gold_b', 'coin_gold_c', 'coin_gold_b'], every: 0.12 } }),
  sprite('Gem', 'gem_blue'),
  sprite('Star', 'star'),
  sprite('Heart', 'heart'),
  sprite('Key', 'key_yellow'),

  walker('Slime', 'slime', 60, 14, 0.3),
  walker('Snail', 'snail', 35, 12, 0.4),
  walker('Frog', 'frog', 90, 12),
  walker('Mouse', 'mouse', 150, 14, 0.1),
  walker('Ladybug', 'ladybug', 75, 12),
  walker('Worm', 'worm', 50, 14, 0.35),
  sprite(
    'Bee',
    { Fly: twoFrames('bee', 0.07), Flat: 'bee_flat' },
    { mask: [10, 18, 10, 8], variables: { StartX: 0, StartY: 0, IsFlat: false } },
  ),
  sprite('Spikes', 'spikes', { mask: [8, 12, 8, 0] }),
  sprite('Cactus', 'cactus', { mask: [14, 10, 14, 0] }),
  sprite('Saw', { '': twoFrames('saw', 0.04) }, { mask: [10, 10, 10, 10], variables: { StartX: 0 } }),
  sprite('Fish', { '': twoFrames('fish', 0.15) }, { mask: [8, 8, 8, 8], variables: { StartY: 0 } }),
  sprite('TurnBack', 'turn_back'),

  particles('Dust', {
    particleColor1: '255;255;255',
    particleColor2: '235;225;205',
    particleAlpha1: 200,
    particleAlpha2: 0,
    rendererParam1: 8,
    particleSize2: 30,
    particleLifeTimeMin: 0.25,
    particleLifeTimeMax: 0.5,
    flow: 500,
    tank: 8,
    zoneRadius: 10,
    coneSprayAngle: 180,
    emitterForceMin: 20,
    emitterForceMax: 90,
    particleGravityY: -40,
  }),
  particles('Sparkles', {
    particleColor1: '255;240;150',
    particleColor2: '255;170;40',
    particleAlpha1: 255,
    particleAlpha2: 0,
    rendererParam1: 5,
    particleSize2: 20,
    particleLifeTimeMin: 0.3,
    particleLifeTimeMax: 0.6,
    flow: 800,
    tank: 12,
    zoneRadius: 8,
    coneSprayAngle: 360,
    emitterForceMin: 70,
    emitterForceMax: 190,
    particleGravityY: 300,
  }),

  tiled('HeartBar', 'heart', atTopLeft),
  sprite('CoinIcon', 'coin_gold', { behaviors: atTopLeft }),
  text('CoinText', { text: '0', ...hud }, atTopLeft),
  sprite('StarIcon', 'star', { behaviors: atTopLeft }),
  text('StarText', { text: '0', ...hud }, atTopLeft),
  text('Title', { text: 'Cloud Hopper', characterSize: 92, textAlignment: 'center', outlineThickness: 12 }, [
    anchored('Center'),
  ]),
  text('Message', { text: '', characterSize: 40, textAlignment: 'center' }, [anchored('Center')]),
  text('Hint', { text: 'Press Space or touch the screen', characterSize: 30, textAlignment: 'center' }, [
    anchored('Center'),
  ]),
  sprite(
    'Portrait',
    { Cheer: twoCheers('_large'), Hurt: 'character_green_hit_large' },
    { behaviors: [anchored('Center')] },
  ),
  sprite('LeftButton', 'button_left', { behaviors: [anchored('Left', 'Bottom')] }),
  sprite('RightButton', 'button_right', { behaviors: [anchored('Left', 'Bottom')] }),
  sprite('JumpButton', 'button_jump', { behaviors: [anchored('Right', 'Bottom')] }),
];
