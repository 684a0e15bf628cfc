/*
 * Lays out the airfield: which models there are, where each one stands, and the 3D layer with its
 * skies and lights. Rows, circles and scattered plants are computed when the module is loaded, and
 * the rest is placed by hand. The rules keep the car between 7500 and 34500 in X and between 1800
 * and 12200 in Y, so places to reach must lie within that.
 */
import type { JsonRecord } from '@core/serialization/json';
import { makeRandom } from '../../art/draw';
import { instance } from '../../records';
import { editorLights, model, skybox } from '../../records3D';

/** The runway goes along X. 100 pixels are a meter. */
const middle = { x: 21000, y: 7000 };

export const objects: readonly JsonRecord[] = [
  model('Car', 'car'),
  model('Nut', 'nut'),
  model('Arrow', 'arrow', { hasShadow: false }),
  model('Cone', 'cone', { variables: { Rise: 0 } }),
  model('Tyres', 'tyres'),
  model('GroundRunway', 'runway', { hasShadow: false }),
  model('GroundApron', 'apron', { hasShadow: false }),
  model('GroundGrass', 'grass', { hasShadow: false }),
  model('Hills', 'hills', { hasShadow: false }),
  model('Tufts', 'tufts', { hasShadow: false }),
  model('Hangar', 'hangar'),
  model('Tower', 'tower'),
  model('Airplane', 'airplane'),
  model('Grove', 'grove'),
  model('Pine', 'pine'),
  model('Windsock', 'windsock'),
  model('Lamp', 'lamp', { hasShadow: false }),
  model('Smoke', 'smoke', { variables: { Size: 1 }, hasShadow: false }),
  model('SkidMarks', 'skid_marks', { hasShadow: false }),
];
/**
 * The rules ask for these groups by name: off the "Road" the drag doubles, and "Obstacles" throw
 * the car back. Cones are left out because they fly off, and lamps and windsocks can be driven
 * through.
 */
export const objectsGroups: JsonRecord[] = [
  { name: 'Road', objects: ['GroundRunway', 'GroundApron'] },
  { name: 'Obstacles', objects: ['Tyres', 'Hangar', 'Tower', 'Airplane', 'Pine'] },
];

const place = (name: string, x: number, y: number, angle = 0, z = 0): JsonRecord =>
  instance(name, x, y, { angle, z });
const row = <Made>(count: number, make: (index: number) => Made): Made[] =>
  Array.from({ length: count }, (_, index) => make(index));
/**
 * Dividing by the count leaves the last one a step short of the first, so none is doubled. Twelve
 * cones stand 30 degrees apart; with a radius of 330 around 18200, the first is at x 18530.
 */
const circle = (name: string, x: number, y: number, radius: number, count: number): JsonRecord[] =>
  row(count, (index) => {
    const angle = (index / count) * 2 * Math.PI;
    return place(
      name,
      Math.round(x + Math.cos(angle) * radius),
      Math.round(y + Math.sin(angle) * radius),
      0,
      12,
    );
  });

/**
 * 8 + 7 + 5 make 20 nuts. The game counts them itself at the start, but the first text of
 * "NutText" and the browser test name the 20 as well.
 */
const nuts = (
  [
    // Along the runway, from one side to the other,
    ...row(8, (index) => [13200 + index * 1900, middle.y + (index % 2 ? 560 : -560)]),
    // over the grass and around the hangars,
    ...[
      [27800, 4700],
      [25400, 3600],
      [22800, 4500],
      [20300, 3500],
      [17700, 4600],
      [14900, 3700],
      [12300, 4700],
    ],
    // and on the apron.
    ...[
      [23900, 9300],
      [21500, 10100],
      [19400, 9000],
      [17000, 10000],
      [14800, 9200],
    ],
  ] as [number, number][]
).map(([x, y]) => place('Nut', x, y));

/** Where the car can't go. */
function placeGroves(): JsonRecord[] {
  const random = makeRandom(5);
  const groves: JsonRecord[] = [];
  const add = (x: number, y: number) =>
    groves.push(place('Grove', Math.round(x), Math.round(y), Math.round(random(0, 360))));
  // 24 steps, from 7000 to 35750, each with a grove above and one below. Both rows stay outside
  // the Y range of the car, so groves need no collision.
  for (let x = 7000; x < 36000; x += 1250) {
    add(x + random(-400, 400), random(300, 1100));
    add(x + random(-400, 400), random(12900, 13900));
  }
  // Closes the two ends in the same way, in columns that alternate by 700 to look less like a
  // fence.
  for (let index = 0; index < 5; index++) {
    add(35900 + (index % 2) * 700, 3600 + index * 1700);
    add(6100 - (index % 2) * 700, 3600 + index * 1700);
  }
  return groves;
}

/** On the grass beside the runway. */
function placeTufts(): JsonRecord[] {
  const random = makeRandom(8);
  return row(56, (index) => {
    const x = 8000 + (index % 14) * 1950 + random(-500, 500);
    const isOnApron = x > 14600 && x < 23400;
    // Four rows of 14 tufts, chosen by the index: 0 to 13 take the first y, 14 to 27 the second.
    // The last row moves from 9200 to 12200 where the apron would be under it. The random number
    // of the third row is drawn for each tuft, whichever row it is in.
    const y = [2300, 4000, 5000 - random(0, 300), isOnApron ? 12200 : 9200][Math.floor(index / 14)]!;
    return place('Tufts', Math.round(x), Math.round(y + random(-300, 0)), Math.round(random(0, 360)), -2);
  });
}

/**
 * The grass lies 4 below the runway, so that the two surfaces don't share one height. The lower
 * row of lamps leaves out 15500 to 22500, where the car passes between runway and apron. The cones
 * of the gate start 420 to each side of the middle and spread to 660.
 */
export const instances: readonly JsonRecord[] = [
  place('GroundGrass', middle.x, middle.y, 0, -4),
  place('GroundRunway', middle.x, middle.y),
  place('GroundApron', 19000, 9450),
  place('Hills', middle.x, middle.y),
  place('Car', 10900, middle.y, 0, 16),
  place('Arrow', 10900, middle.y, 0, 330),
  ...nuts,

  ...row(3, (index) => place('Hangar', 16600 + index * 2300, 11600)),
  place('Tower', 23400, 11300),
  place('Airplane', 15200, 10350, -60, 12),
  place('Airplane', 20600, 10450, -115, 12),
  place('Windsock', 11600, 8600, 25),
  place('Windsock', 30500, 5300, 25),
  ...placeGroves(),
  ...placeTufts(),
  ...[
    [24100, 5000],
    [24500, 4700],
    [19000, 4800],
    [16300, 3100],
    [16700, 3400],
    [13500, 5100],
    [26800, 2900],
    [21600, 2600],
    [21200, 2900],
    [29500, 3900],
    [10300, 3800],
    [28300, 10000],
    [28700, 9800],
    [10200, 10200],
    [12600, 10900],
  ].map(([x, y]) => place('Pine', x!, y!)),
  ...row(26, (index) => place('Lamp', 8500 + index * 1000, middle.y - 1210)),
  ...row(26, (index) => place('Lamp', 8500 + index * 1000, middle.y + 1210)).filter(
    ({ x }) => (x as number) < 15400 || (x as number) > 22600,
  ),

  // A gate to start through, a place to drift around, and heaps to crash into.
  ...row(5, (index) => place('Cone', 11700 + index * 160, middle.y - 420 - index * 60, 0, 14)),
  ...row(5, (index) => place('Cone', 11700 + index * 160, middle.y + 420 + index * 60, 0, 14)),
  ...circle('Cone', 18200, 9450, 330, 12),
  ...circle('Cone', 22200, 9100, 110, 5),
  ...row(6, (index) => place('Cone', 24600 + (index % 3) * 110, 8600 + Math.floor(index / 3) * 110, 0, 2)),
  ...row(4, (index) => place('Tyres', 15700 + index * 140, 8350, 0, 12)),
  ...row(4, (index) => place('Tyres', 21900 + index * 140, 8350, 0, 12)),
  ...row(5, (index) => place('Tyres', 32900, middle.y - 300 + index * 150, 0, 14)),
];

/**
 * Only the sunset is enabled, and the rules switch the skies by these names. The field of view
 * matches the 52 from which the camera rule starts.
 */
export const layer: JsonRecord = {
  name: '',
  renderingType: '3d',
  camera3DNearPlaneDistance: 20,
  camera3DFarPlaneDistance: 90000,
  camera3DFieldOfView: 52,
  effects: [
    skybox('Sunset sky', 'sunset', 0.9),
    { ...skybox('Night sky', 'night', 1), enabled: false },
    { ...skybox('Day sky', 'day', 0.9), enabled: false },
    ...editorLights(
      {
        color: '255;190;130',
        intensity: 1.5,
        elevation: 14,
        rotation: -28,
        shadowDistance: 5000,
        distanceFromCamera: 6000,
      },
      { skyColor: '255;200;205', groundColor: '150;110;100', intensity: 0.45 },
    ),
  ],
};
