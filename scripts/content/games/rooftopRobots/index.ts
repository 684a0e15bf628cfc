/*
 * Describes a 3D game on a roof that takes place in a single scene. The title, the score and the
 * end have layers of their own over the 3D one, and Part tells which stage the game is in,
 * beginning with "Title". Helpers place gates and pillars in circles around one middle, and the
 * rules bring it all to life. Best and HasPlayed belong to the project, so they survive a restart
 * of the scene, which resets the rest.
 */
import type { JsonRecord } from '@core/serialization/json';
import { anchored, behavior, centeredText, instance, sprite, tiled, variables } from '../../records';
import { editorLights, model, skybox } from '../../records3D';
import { panoramaFiles } from '../../skies';
import type { Game } from '../Game';
import { rules } from './rules';

/**
 * The center of a screen of 1280 by 720. Roof, hero, gates and pillars are all placed from it.
 */
const middle = { x: 640, y: 360 };

/**
 * The parameters have capital letters because their names become those of the object variables.
 * Each robot of the group "Robots" thus has the same four, and Swelling starts at 0.
 */
const robot = (name: string, file: string, Health: number, Speed: number, Points: number) =>
  model(name, file, { variables: { Health, Speed, Points, Swelling: 0 } });

/**
 * The hero reaches full speed in 430 / 3000 = 0.14 seconds and stops in about 0.17. With the
 * default controls off, the behavior doesn't read the keys itself, so the rules have to steer it.
 * It doesn't turn the hero either, which leaves the direction of walking and that of looking
 * independent.
 */
const objects: readonly JsonRecord[] = [
  model('Hero', 'hero', {
    behaviors: [
      behavior('Walking', 'TopDownMovementBehavior::TopDownMovementBehavior', {
        maxSpeed: 430,
        acceleration: 3000,
        deceleration: 2600,
        rotateObject: false,
        useDefaultControls: false,
      }),
    ],
  }),
  robot('Crawler', 'crawler', 2, 200, 10),
  robot('Drone', 'drone', 1, 320, 15),
  robot('Brute', 'brute', 9, 130, 50),
  model('Laser', 'laser', { hasShadow: false }),
  model('Spark', 'spark'),
  model('Shockwave', 'shockwave', { hasShadow: false }),
  model('Debris', 'debris', { variables: { Rise: 0 } }),
  model('Roof', 'roof'),
  model('Gate', 'gate'),
  model('Pillar', 'pillar'),
  model('Backdrop', 'city', { hasShadow: false }),

  centeredText('Top', 'TitleText', 130, 'Rooftop Robots'),
  centeredText(
    'Bottom',
    'HintText',
    34,
    'Arrow keys to run, or point where to go\nYour robot shoots by itself',
  ),
  tiled('HeartBar', 'heart', [anchored('Left', 'Top')]),
  centeredText('Top', 'ScoreText', 54, '0'),
  centeredText('Top', 'WaveText', 100),
  sprite('GaugeFrame', 'gauge_frame', { behaviors: [anchored('Center', 'Bottom')] }),
  tiled('GaugeBar', 'gauge_yellow', [anchored('Center', 'Bottom')]),
  centeredText('Bottom', 'EnergyText', 34, 'Shock wave: press Space or touch here', '255;217;74'),
  centeredText('Top', 'ResultText', 110, 'Out of power!'),
  centeredText('Top', 'PointsText', 46),
  centeredText('Bottom', 'AgainText', 34, 'Press Space or tap to play again'),
];

/**
 * The camera draws nothing nearer than 10 or farther than 12000, so the city around the roof has
 * to fit within that.
 */
const layer: JsonRecord = {
  name: '',
  renderingType: '3d',
  camera3DNearPlaneDistance: 10,
  camera3DFarPlaneDistance: 12000,
  camera3DFieldOfView: 50,
  effects: [
    skybox('Sky', 'city', 0.9),
    ...editorLights(
      {
        color: '225;215;255',
        intensity: 1.1,
        elevation: 48,
        rotation: -120,
        shadowDistance: 2600,
        distanceFromCamera: 3000,
      },
      { skyColor: '190;180;255', groundColor: '255;120;190', intensity: 0.4 },
    ),
  ],
};

/**
 * Spreads the instances evenly over a circle. "first" is the angle of the first one, and "turned"
 * is added to the direction in which each looks. Four gates from 0 with 180 stand at 0, 90, 180
 * and 270 degrees, each turned back toward the middle.
 */
const around = (name: string, radius: number, count: number, first: number, turned: number) =>
  Array.from({ length: count }, (_, index) => {
    const angle = first + (index * 360) / count;
    const radians = (angle * Math.PI) / 180;
    // Rounding removes the tiny remainders of the cosine: the second gate, at 90 degrees, stands
    // at exactly 640, 360 + 1060 = 1420. The first pillar, at 45 degrees, comes to 1036, 756.
    return instance(
      name,
      Math.round(middle.x + Math.cos(radians) * radius),
      Math.round(middle.y + Math.sin(radians) * radius),
      { angle: angle + turned },
    );
  });
/**
 * Places a text or a bar with a fixed size. Despite its name, it is no action that changes a text
 * while the game runs.
 */
const write = (name: string, layerName: string, x: number, y: number, width: number, height: number) =>
  instance(name, x, y, { layer: layerName, width, height });

/**
 * The text boxes are centered on x = 640: the title has 40 + 1200 / 2, the hint 260 + 760 / 2. The
 * gauge bar lies 6 pixels inside its frame, which the zOrder of 1 draws above it. Four hearts of
 * 52 pixels make the 208 of the heart bar, so its width and the variable Hearts belong together.
 * "End" starts hidden, or its texts would cover the title.
 */
export const rooftopRobots: Game = {
  slug: 'rooftop-robots',
  name: 'Rooftop Robots',
  extraFiles: panoramaFiles,
  project: {
    firstLayout: 'Rooftop',
    properties: { sizeOnStartupMode: 'scaleOuter' },
    variables: variables({ Best: 0, HasPlayed: false }),
    layouts: [
      {
        name: 'Rooftop',
        editorSettings: { gameEditorMode: 'embedded-game' },
        ...{ r: 24, v: 16, b: 60 },
        variables: variables({
          Part: 'Title',
          Wave: 0,
          RobotsToCome: 0,
          Kind: 0,
          Score: 0,
          Hearts: 4,
          Energy: 0,
          IsSafe: false,
          Shaking: 0,
        }),
        objects: [...objects],
        objectsGroups: [{ name: 'Robots', objects: ['Crawler', 'Drone', 'Brute'] }],
        layers: [layer, { name: 'Score' }, { name: 'Title' }, { name: 'End', visibility: false }],
        instances: [
          instance('Backdrop', middle.x, middle.y),
          instance('Roof', middle.x, middle.y),
          instance('Hero', middle.x, middle.y, { angle: 90 }),
          ...around('Gate', 1060, 4, 0, 180),
          ...around('Pillar', 560, 4, 45, 0),
          write('TitleText', 'Title', 40, 70, 1200, 160),
          write('HintText', 'Title', 260, 590, 760, 90),
          write('HeartBar', 'Score', 28, 24, 208, 48),
          write('ScoreText', 'Score', 440, 16, 400, 70),
          write('WaveText', 'Score', 240, 150, 800, 130),
          write('GaugeBar', 'Score', 486, 662, 308, 24),
          instance('GaugeFrame', 480, 656, { layer: 'Score', zOrder: 1 }),
          write('EnergyText', 'Score', 290, 604, 700, 50),
          write('ResultText', 'End', 40, 170, 1200, 140),
          write('PointsText', 'End', 260, 330, 760, 60),
          write('AgainText', 'End', 260, 600, 760, 50),
        ],
        events: [...rules],
      },
    ],
  },
  // Around the roof until the third wave has come, and then a shock wave.
  played: [
    ...Array.from({ length: 14 }, () => [
      [['ArrowRight', 'ArrowUp'], 45] as const,
      [['ArrowRight', 'ArrowDown'], 45] as const,
      [['ArrowLeft', 'ArrowDown'], 45] as const,
      [['ArrowLeft', 'ArrowUp'], 45] as const,
    ]).flat(),
    [['Space'], 13],
  ],
};
