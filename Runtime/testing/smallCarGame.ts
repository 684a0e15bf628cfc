/*
 * Builds a complete project with two scenes on one stunt track, with models and images embedded so
 * that no other files are needed. `box` and `model` describe the objects, which belong to the
 * project and are shared, while `scene` places them and differs just in its player and events. The
 * events keep their results in scene variables such as `Jumps` and `Floor`, where they can be read
 * from outside. Objects, behaviors and resources find each other by name, so a name has to be
 * changed everywhere at once.
 */
import type { Project } from '@core/library';
import type { JsonRecord } from '@core/serialization/json';
import { drawing } from '@core/testing/drawing';
import { action, always, condition, when } from '@core/testing/writeEvents';
import { vn } from './loadExtensions';
import { makeModel } from './makeModel';

/**
 * The whole model travels inside its address, as base64 text.
 */
const modelFile = (boxes: Parameters<typeof makeModel>[0]) =>
  `data:model/gltf+json;base64,${Buffer.from(makeModel(boxes)).toString('base64')}`;

/** Models have Y going up. */
const carModel = modelFile([
  {
    box: [
      [-10, 2, -4],
      [10, 5, 4],
    ],
    color: [0.9, 0.1, 0.1],
  },
  {
    box: [
      [-6, 5, -3.5],
      [3, 7.5, 3.5],
    ],
    color: [0.3, 0.6, 0.9],
  },
  ...[-6.5, 6.5].flatMap((x) =>
    [-4.5, 4.5].map((z) => ({
      name: `Wheel_${x > 0 ? 'front' : 'back'}_${z > 0 ? 'right' : 'left'}`,
      box: [
        [x - 1.8, 0, z - 0.7],
        [x + 1.8, 3.6, z + 0.7],
      ] as const,
      color: [0.05, 0.05, 0.05] as [number, number, number],
    })),
  ),
]);
/**
 * A cube with sides of 1, which the size of the "Ramp" object stretches to 800 by 600 by 20.
 */
const slabModel = modelFile([
  {
    box: [
      [0, 0, 0],
      [1, 1, 1],
    ],
    color: [1, 0.7, 0.1],
  },
]);
/**
 * Half of the stroke falls outside the image, so 8 pixels show along each edge. Where two repeated
 * tiles meet, they make one line of 16.
 */
const tile = (color: string, line: string) =>
  drawing(256, 256, `<rect width="256" height="256" fill="${color}" stroke="${line}" stroke-width="16"/>`);

const behavior = (name: string, type: string, content = {}) => ({ name, type, content });
/**
 * The car and character behaviors below refer to this one by its name, "Physics3D".
 */
const physics = (content = {}) =>
  behavior('Physics3D', 'Physics3D::Physics3DBehavior', { object3D: 'Object3D', ...content });
const fixed = { bodyType: 'Static' };

function box(name: string, [width, height, depth]: number[], image: string, ...behaviors: JsonRecord[]) {
  // Gives 18 entries, three for each face, such as `frontFaceVisible`. The image repeats on the
  // object named "Ground" and is stretched on the others, so renaming the ground would change its
  // look.
  const faces = ['front', 'back', 'left', 'right', 'top', 'bottom'].flatMap((face) => [
    [`${face}FaceResourceName`, image],
    [`${face}FaceVisible`, true],
    [`${face}FaceResourceRepeat`, name === 'Ground'],
  ]);
  return {
    name,
    type: 'Scene3D::Cube3DObject',
    content: { width, height, depth, materialType: 'Basic', ...Object.fromEntries(faces) },
    behaviors,
  };
}
/**
 * The object's name is also that of its model resource. The turn by 90 around X stands a model
 * with Y up upright in a world where Z is up, and without a kept aspect ratio it fills exactly the
 * given size.
 */
const model = (name: string, [width = 0, height = 0, depth = 0]: number[], ...behaviors: JsonRecord[]) => ({
  name,
  type: 'Scene3D::Model3DObject',
  content: {
    modelResourceName: name,
    width,
    height,
    depth,
    rotationX: 90,
    keepAspectRatio: false,
    materialType: 'Basic',
    originLocation: 'BottomCenterZ',
    centerLocation: 'ObjectCenter',
  },
  behaviors,
});

/**
 * A stunt track: a ramp, then a stack of crates. In "Drive" the arrows and Space drive a car; in "Walk" the same track
 * is seen in the first person.
 */
export function makeSmallCarGame(): Project {
  const count = (name: string) => action('SetNumberVariable', name, '+', '1');
  const ofHandling = (name: string, ...values: string[]) =>
    condition(`Physics3D::CarHandling::${name}`, 'Car', 'Handling', ...values);
  // The values complete the name of an action: Space leads to `SimulateHandBrakeKey`. Each is sent
  // in every frame in which its key is down.
  const controls = { Up: 'Forward', Down: 'Backward', Left: 'Left', Right: 'Right', Space: 'HandBrake' };
  // Text of expressions, not numbers: `${carX} - 550` becomes "Car.X() - 550" and is worked out
  // anew while the game runs.
  const [carX, carY, carZ] = ['Car.X()', 'Car.Y()', 'Car.Object3D::Z()'] as const;
  // `TopGear` keeps the highest gear so far, since `Max` includes its old value. The camera is
  // moved before it is turned, so that it aims from its new place. Its distance of 550 back, 300
  // aside and 240 up follows the world's axes, not the direction of the car.
  const driveEvents = [
    ...Object.entries(controls).map(([key, control]) =>
      when(
        [condition('KeyFromTextPressed', `"${key}"`)],
        [action(`Physics3D::PhysicsCar3D::Simulate${control}Key`, 'Car', 'Engine')],
      ),
    ),
    when([ofHandling('HasJustLanded')], [count('Jumps')]),
    when([ofHandling('IsDrifting', '15', '400')], [count('DriftFrames')]),
    when(
      [ofHandling('IsFlipped')],
      [action('Physics3D::CarHandling::PutBackOnWheels', 'Car', 'Handling', '40')],
    ),
    when([condition('Physics3D::CollisionStarted', 'Car', 'Physics3D', 'Crate')], [count('Hits')]),
    always(
      action('SetNumberVariable', 'TopGear', '=', 'Max(TopGear, Car.Engine::CurrentGear())'),
      action('CameraX', '=', `${carX} - 550`, '', ''),
      action('CameraY', '=', `${carY} + 300`, '', ''),
      action('Scene3D::SetCameraZ', '=', `${carZ} + 240`, '', ''),
      action('Scene3D::TurnCameraTowardPosition', `${carX} + 100`, carY, `${carZ} + 50`, '', '', ''),
    ),
  ];
  // No event clears `Floor`, so it still says "Wood" after the player has left the ramp.
  const walkEvents = [
    when(
      [condition('Physics3D::IsObjectOnGivenFloor', 'Player', 'Legs', 'Ramp', 'Physics3D')],
      [action('SetStringVariable', 'Floor', '=', 'FirstPerson::SurfaceOf(Ramp)')],
    ),
  ];
  // The crates form a wall of 4, 3 and 2. Each level skips one more place and shifts by 42, about
  // half the spacing of 85, so a crate rests on two: the first of level 1 is at 85 - 42 - 170 =
  // -127, between -170 and -85 below it. The ground's top is at -50 + 50 = 0, where the lowest
  // crates start.
  const scene = (name: string, player: string, events: JsonRecord[]) => ({
    name,
    ...{ r: 150, v: 200, b: 250 },
    layers: [{ name: '' }],
    variables: [
      ...['Jumps', 'DriftFrames', 'Hits', 'TopGear'].map((counter) => ({
        name: counter,
        type: 'number',
        value: 0,
      })),
      { name: 'Floor', type: 'string', value: '' },
    ],
    instances: [
      { name: 'Ground', x: -2000, y: -10000, z: -50 },
      { name: 'Ramp', x: 2600, y: 0, z: 85, rotationY: -14 },
      ...[0, 1, 2].flatMap((level) =>
        [0, 1, 2, 3]
          .slice(level)
          .map((place) => ({ name: 'Crate', x: 5600, y: place * 85 - level * 42 - 170, z: level * 80 })),
      ),
      { name: player, x: player === 'Car' ? 0 : 1500, y: 0 },
    ],
    events,
  });

  const project = vn.ProjectHelper.createNewVNRTProject();
  // The car's behaviors form a chain by name: "Handling" refers to "Engine", which refers to
  // "Physics3D".
  project.load({
    properties: { windowWidth: 800, windowHeight: 600 },
    resources: {
      resources: [
        { kind: 'model3D', name: 'Car', file: carModel },
        { kind: 'model3D', name: 'Ramp', file: slabModel },
        { kind: 'image', name: 'road', file: tile('#788', '#9aa') },
        { kind: 'image', name: 'wood', file: tile('#c95', '#742') },
      ],
    },
    objects: [
      box('Ground', [20000, 20000, 50], 'road', physics(fixed)),
      box('Crate', [80, 80, 80], 'wood', physics()),
      model(
        'Ramp',
        [800, 600, 20],
        physics({ ...fixed, shape: 'Mesh' }),
        behavior('Surface', 'FirstPerson::Surface', { surface: 'Wood' }),
      ),
      model(
        'Car',
        [240, 125, 90],
        physics(),
        behavior('Engine', 'Physics3D::PhysicsCar3D', { physics3D: 'Physics3D' }),
        behavior('Handling', 'Physics3D::CarHandling', { physicsCar3D: 'Engine' }),
      ),
      box(
        'Player',
        [60, 60, 180],
        'wood',
        physics(),
        behavior('Legs', 'Physics3D::PhysicsCharacter3D', { physics3D: 'Physics3D' }),
        behavior('FirstPerson', 'FirstPerson::FirstPersonController', { object3D: 'Object3D' }),
      ),
    ],
    layouts: [scene('Drive', 'Car', driveEvents), scene('Walk', 'Player', walkEvents)],
  });
  return project;
}
