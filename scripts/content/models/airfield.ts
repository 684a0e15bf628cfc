/*
 * Builds the models of an airfield as plain data: lists of coloured shapes, plus turning wheels
 * for the car. Boxes, cylinders and cones start out standing on Y 0, and moving, turning and
 * stretching change a shape in place around the origin, so the order within a chain matters.
 * Models that need several steps are made by functions that run once, when the module loads. The
 * record at the end hands them out by name.
 */
import { ExtrudeGeometry, Shape as Outline, Path, PlaneGeometry, RingGeometry } from 'three';
import { makeRandom } from '../art/draw';
import type { Model, Part } from './Model';
import { ball, bothSides, box, cone, cylinder, type Paint, Shape, slab } from './Shape';

/* An old airfield, and what drives on it. */

const colors = {
  car: '#12b5b0',
  stripe: '#fff3dc',
  glass: '#22304f',
  rubber: '#25232f',
  metal: '#c9ced8',
  asphalt: '#66627a',
  concrete: '#77707c',
  marking: '#efe6d8',
  grass: '#5f8f4c',
  trunk: '#6d4a3a',
  cone: '#ff5a1f',
  gold: '#ffc22e',
};

/** One of some colours for each triangle, always the same. */
const mottled =
  (...choices: string[]) =>
  (x: number, y: number, z: number): string =>
    choices[Math.floor(Math.abs(Math.sin(x * 12.9 + y * 4.1 + z * 78.2) * 43758) % choices.length)]!;

/**
 * Each cylinder is lowered by half its height before the turn, so that it is centred on the axle,
 * which then runs along Z. The pivot is as high as the tyre's radius of 36, so the wheel touches
 * the ground. Rim and hub are wider than the tyre, 33 and 35 against 30, and so show on both
 * sides.
 */
const wheel = (name: string, x: number, z: number): Part => ({
  name,
  pivot: [x, 36, z],
  shapes: [
    cylinder(36, 30, colors.rubber, 'dull', { sides: 14 }).at(0, -15, 0).turn('X', 90),
    cylinder(21, 33, colors.metal, 'shiny', { sides: 6 }).at(0, -16.5, 0).turn('X', 90),
    cylinder(8, 35, colors.glass, 'shiny', { sides: 6 }).at(0, -17.5, 0).turn('X', 90),
  ],
});
/**
 * Both the parts and the Drive clip of the car are made from this list, which keeps their names in
 * step.
 */
const wheels = [
  wheel('WheelFrontLeft', 132, -82),
  wheel('WheelFrontRight', 132, 82),
  wheel('WheelBackLeft', -128, -82),
  wheel('WheelBackRight', -128, 82),
];
/**
 * The front is at positive X. The arches repeat the X of the wheels, 132 and -128, and have to
 * move with them. They reach 93 to the side, one more than the body, and the tyres reach 97, so
 * neither is swallowed. Drive turns the wheels by negative angles around Z, which rolls them
 * ahead, in quarter turns because a single step of 360 degrees wouldn't show any movement.
 */
const car: Model = {
  shapes: [
    slab(
      [
        [-212, 40],
        [-206, 88],
        [-150, 98],
        [100, 94],
        [196, 78],
        [214, 58],
        [212, 34],
        [172, 26],
        [-176, 26],
      ],
      184,
      colors.car,
      'shiny',
      8,
    ),
    // Dark arches over the wheels.
    ...[132, -128].flatMap((x) =>
      bothSides((side) =>
        cylinder(44, 10, colors.rubber, 'dull', { sides: 14 })
          .at(0, -5, 0)
          .turn('X', 90)
          .at(x, 38, side * 88),
      ),
    ),
    slab(
      [
        [-150, 94],
        [-104, 138],
        [16, 138],
        [82, 92],
      ],
      150,
      colors.glass,
      'shiny',
      10,
    ),
    slab(
      [
        [-112, 134],
        [-104, 144],
        [10, 144],
        [22, 134],
      ],
      140,
      colors.car,
      'shiny',
      4,
    ),
    // Racing stripes, from the front over the roof to the back.
    ...bothSides((side) =>
      box(118, 3, 20, colors.stripe, 'shiny')
        .turn('Z', -9)
        .at(142, 84, side * 18),
    ),
    ...bothSides((side) => box(112, 3, 20, colors.stripe, 'shiny').at(-46, 143, side * 18)),
    ...bothSides((side) =>
      box(54, 3, 20, colors.stripe, 'shiny')
        .turn('Z', 9)
        .at(-178, 93, side * 18),
    ),
    box(40, 5, 170, colors.car, 'shiny').turn('Z', 8).at(-196, 126, 0),
    ...bothSides((side) => box(14, 34, 8, colors.glass).at(-190, 94, side * 60)),
    box(14, 16, 176, colors.glass).at(206, 26, 0),
    box(14, 18, 176, colors.glass).at(-206, 26, 0),
    ...bothSides((side) => box(10, 16, 34, '#fff2b8', 'glow').at(206, 56, side * 62)),
    ...bothSides((side) => box(8, 16, 40, '#ff2b3a', 'glow').at(-209, 62, side * 60)),
    ...bothSides((side) => box(18, 14, 14, colors.car, 'shiny').at(44, 98, side * 92)),
    ...bothSides((side) =>
      cylinder(7, 20, colors.metal, 'shiny', { sides: 8 })
        .turn('Z', 90)
        .at(-208, 28, side * 40),
    ),
  ],
  parts: wheels,
  clips: [
    {
      name: 'Drive',
      seconds: 0.4,
      motions: wheels.map(({ name }) => ({
        part: name,
        turned: [0, -90, -180, -270, -360].map((angle) => [0, 0, angle] as const),
      })),
    },
  ],
};

/**
 * Each piece begins at the height and radius where the one below ends: 8, 42 and 62 high, with
 * radii of 19 and 14 at the joints.
 */
const trafficCone: Model = {
  shapes: [
    box(74, 8, 74, colors.cone),
    cylinder(27, 34, colors.cone, 'dull', { top: 19 }).at(0, 8, 0),
    cylinder(19, 20, colors.marking, 'dull', { top: 14 }).at(0, 42, 0),
    cylinder(14, 28, colors.cone, 'dull', { top: 6 }).at(0, 62, 0),
  ],
};

/** Stands upright, so that one sees the hole. */
const nut: Model = (() => {
  const corner = (index: number, radius: number) => {
    // The half step puts the corners at 30, 90, 150 degrees and so on, so one points straight up
    // and one straight down.
    const angle = ((index + 0.5) * Math.PI) / 3;
    return [Math.cos(angle) * radius, Math.sin(angle) * radius] as const;
  };
  const outline = new Outline();
  for (let index = 0; index < 6; index++) outline[index ? 'lineTo' : 'moveTo'](...corner(index, 78));
  outline.holes.push(new Path().absarc(0, 0, 38, 0, Math.PI * 2));
  const geometry = new ExtrudeGeometry(outline, {
    depth: 36,
    curveSegments: 8,
    bevelSize: 7,
    bevelThickness: 7,
    bevelSegments: 1,
  });
  // The bevel adds 7 in front of and behind the depth of 36, so the geometry reaches from -7 to
  // 43. Its middle is 18, which the shift along Z takes back to 0.
  return { shapes: [new Shape(geometry, colors.gold, 'shiny').at(0, 100, -18)] };
})();

const runwayLength = 25000;
const runwayWidth = 2300;
const runway: Model = (() => {
  const half = runwayLength / 2;
  // Lies on the slabs, which are 14 high; a lower line would disappear in them.
  const line = (length: number, width: number, x: number, z: number) =>
    box(length, 3, width, colors.marking).at(x, 14, z);
  // Dashes of 500 every 1000, from -11000 to 11000. The last one ends at 11250, before the stripes
  // at the ends begin at 11650.
  const dashes = Array.from({ length: 23 }, (_, index) => line(500, 34, (index - 11) * 1000, 0));
  // Leaving out -1, 0 and 1 keeps the middle free, up to 305 on either side.
  const ends = [-1, 1].flatMap((end) =>
    [-5, -4, -3, -2, 2, 3, 4, 5].map((place) => line(700, 90, end * (half - 500), place * 175)),
  );
  // Each slab is 14 shorter than its share of 1000. In the gaps one sees the darker box below,
  // which is 9 high against 14, as joints.
  const slabs = Array.from({ length: 25 }, (_, index) =>
    box(runwayLength / 25 - 14, 14, runwayWidth, index % 3 === 1 ? '#6c687f' : colors.asphalt).at(
      (index - 12) * (runwayLength / 25),
      0,
      0,
    ),
  );
  return {
    shapes: [
      box(runwayLength, 9, runwayWidth + 40, '#4a465a'),
      ...slabs,
      ...dashes,
      ...ends,
      ...bothSides((side) => line(runwayLength - 100, 30, 0, side * (runwayWidth / 2 - 60))),
    ],
  };
})();

/** Concrete plates before the hangars. */
const apron: Model = {
  shapes: [
    box(7000, 8, 2400, '#5f5964'),
    ...Array.from({ length: 7 * 3 }, (_, index) =>
      box(984, 12, 784, mottled(colors.concrete, '#7d7681', '#736c78')).at(
        ((index % 7) - 3) * 1000,
        0,
        (Math.floor(index / 7) - 1) * 800,
      ),
    ),
  ],
};

const groundSize = 60000;
/**
 * The plane is divided into 20 by 20 squares because colours are chosen per triangle; undivided it
 * would have just two.
 */
const grass: Model = {
  shapes: [
    new Shape(
      new PlaneGeometry(groundSize, groundSize, 20, 20),
      mottled(colors.grass, '#639350', '#5a8848', '#67974f'),
    ).turn('X', -90),
  ],
};
/** Away from the runway, they let one see how fast one is. */
const tufts: Model = (() => {
  const random = makeRandom(3);
  const blades = mottled('#7fae55', '#6b9c4c', '#8bb85c');
  return {
    shapes: Array.from({ length: 40 }, () => {
      // The square root spreads the tufts evenly over the disc. Without it half of them would lie
      // within 450 of the middle, which is a quarter of the area.
      const [angle, distance] = [random(0, 6.28), Math.sqrt(random(0, 1)) * 900];
      return cone(random(18, 34), random(26, 54), blades, 'dull', 3).at(
        Math.cos(angle) * distance,
        0,
        Math.sin(angle) * distance,
      );
    }),
  };
})();

/** All around the airfield. */
const hills: Model = (() => {
  const random = makeRandom(11);
  // The angle at which a bump is, half its width in radians, and its height.
  const bumps = Array.from(
    { length: 14 },
    () => [random(0, 6.28), random(0.25, 0.6), random(1500, 4200)] as const,
  );
  const peaks = mottled('#a08aa0', '#94809a');
  const slopes = mottled('#677a62', '#60735c', '#6d7f66');
  const meadows = mottled('#5f8a4c', '#588347', '#66904f');
  // Paint is asked when the shape is baked, after the bending, so Y is the finished height here.
  const paint: Paint = (x, y, z) =>
    y > 3300 ? peaks(x, y, z) : y > 1500 ? slopes(x, y, z) : meadows(x, y, z);
  // The ring is laid flat first, so that bend gets X and Z on the ground. Y is 0 everywhere at
  // that point and can be ignored.
  const ground = new Shape(new RingGeometry(17500, 30000, 90, 8), paint).turn('X', -90).bend((x, _, z) => {
    const angle = Math.atan2(z, x);
    // 0 at the inner edge and 1 at the outer one. The numbers repeat the radii of the ring, 17500
    // and 30000, and must change with them.
    const outward = (Math.hypot(x, z) - 17500) / 12500;
    const height = bumps.reduce((sum, [at, width, top]) => {
      // Sine and cosine bring the difference into half a turn either way. For an angle of -0.1 and
      // a bump at 6.2 it is -6.3, but they are really just 0.02 apart.
      const away = Math.abs(Math.atan2(Math.sin(angle - at), Math.cos(angle - at))) / width;
      return sum + top * Math.max(0, 1 - away ** 2);
    }, 900);
    const rough = 0.75 + 0.5 * Math.abs(Math.sin(x * 0.0021 + z * 0.0033));
    // Moved to and fro along the ring, so that no ridge runs straight up.
    const shift = 700 * Math.sin(x * 0.0013 + z * 0.0029) * Math.min(1, Math.max(0, outward * 4));
    // The inner edge stays at -60, hidden under the grass, and the slope reaches its full height
    // two thirds of the way out. The maximum with 0 matters: rounding can make outward slightly
    // negative at the inner edge, and a negative number to the power of 1.5 is NaN.
    return [
      x - Math.sin(angle) * shift,
      -60 + height * rough * Math.sin(Math.min(1, Math.max(0, outward * 1.5)) * 1.57) ** 1.5,
      z + Math.cos(angle) * shift,
    ];
  });
  return { shapes: [ground] };
})();

/**
 * Everything grows with the size, the offsets too, but not the place of the tree. The crown is
 * stretched before it is moved, since stretching afterwards would also scale its position. It
 * starts at 155 for size 1, below the top of the trunk at 190, so no gap shows.
 */
const makeTree = (size: number, x: number, z: number, leaves: Paint): Shape[] => [
  cylinder(26 * size, 190 * size, colors.trunk, 'dull', { sides: 6, top: 18 * size }).at(x, 0, z),
  ball(150 * size, leaves)
    .stretch(1, 0.9, 1)
    .at(x, 290 * size, z),
  ball(105 * size, leaves).at(x + 70 * size, 390 * size, z - 40 * size),
];
/**
 * The cones have radii of 165, 125 and 85 and start 130 apart while being 230 high, so each
 * reaches 100 into the next.
 */
const makePine = (size: number, x: number, z: number, leaves: Paint): Shape[] => [
  cylinder(22 * size, 120 * size, colors.trunk, 'dull', { sides: 6 }).at(x, 0, z),
  ...[0, 1, 2].map((step) =>
    cone((165 - step * 40) * size, 230 * size, leaves, 'dull', 8).at(x, (90 + step * 130) * size, z),
  ),
];
const leaves = mottled('#6c8f3c', '#77993f', '#638638');
const autumnLeaves = mottled('#d98a3a', '#e29a44', '#cf7d35');
const needles = mottled('#3f6b4f', '#467556', '#396248');

/**
 * All of these shapes are dull, so the whole group becomes a single mesh.
 */
const grove: Model = {
  shapes: [
    ...makeTree(1.15, 0, 0, leaves),
    ...makePine(1.3, 330, -190, needles),
    ...makeTree(0.9, -360, 130, autumnLeaves),
    ...makePine(1.05, -120, -400, needles),
    ...makeTree(0.75, 230, 330, leaves),
    ball(80, leaves).stretch(1.3, 0.8, 1).at(-150, 40, 330),
  ],
};

const pine: Model = { shapes: makePine(1.25, 0, 0, needles) };

const hangar: Model = (() => {
  // Eleven points over half an ellipse, from right to left; closing the outline gives the floor. A
  // radius of 800 makes it 576 high.
  const arch = (radius: number) =>
    Array.from({ length: 11 }, (_, index) => {
      const angle = (index * Math.PI) / 10;
      return [Math.cos(angle) * radius, Math.sin(angle) * radius * 0.72] as const;
    });
  // The doors are 250 wide and 262 apart, around X 0. A remainder of -1 counts as true, so the
  // colours alternate for the negative place too.
  const doors = [-1, 0, 1, 2].map((place) =>
    box(250, 520, 24, place % 2 ? '#e9dcc8' : '#ded0bb').at((place - 0.5) * 262, 0, -715),
  );
  // The smaller arch is 24 longer than the outer one and so sticks out by 12 at both ends, where
  // it shows as a darker front. The doors are placed to reach beyond it on the side of negative Z.
  return {
    shapes: [
      slab(arch(800), 1400, mottled('#c4553f', '#bb4f3b'), 'dull'),
      slab(arch(700), 1424, '#8e3a33'),
      ...doors,
      box(1060, 30, 30, '#f0e5d2').at(0, 520, -715),
      ...[-300, 0, 300].map((x) => box(110, 22, 12, '#ffe29a', 'glow').at(x, 478, -732)),
    ],
  };
})();

/**
 * The red bands are 4 to 5 wider than the tapering shaft at their height; with its exact radius
 * they would flicker against it. All the storeys have eight sides, so their faces line up.
 */
const tower: Model = {
  shapes: [
    cylinder(190, 900, '#efe3d0', 'dull', { top: 140, sides: 8 }),
    cylinder(178, 90, '#d7503c', 'dull', { top: 172, sides: 8 }).at(0, 300, 0),
    cylinder(160, 90, '#d7503c', 'dull', { top: 155, sides: 8 }).at(0, 620, 0),
    cylinder(200, 40, '#8d8794', 'dull', { top: 270, sides: 8 }).at(0, 890, 0),
    cylinder(225, 190, '#30486e', 'shiny', { top: 275, sides: 8 }).at(0, 930, 0),
    cylinder(300, 40, '#efe3d0', 'dull', { top: 240, sides: 8 }).at(0, 1120, 0),
    cylinder(10, 260, colors.metal, 'dull', { sides: 5 }).at(0, 1150, 0),
    ball(24, '#ff3040', 'glow').at(0, 1420, 0),
  ],
};

/**
 * Turning by -90 around Z lays a cylinder along X with its top ahead. The fuselage thus widens
 * from 62 to 88 at X 220, where the nose takes over with the same radius.
 */
const airplane: Model = {
  shapes: [
    cylinder(62, 520, '#f3ead9', 'shiny', { top: 88, sides: 10 }).turn('Z', -90).at(-300, 170, 0),
    cylinder(88, 120, '#e0663c', 'shiny', { top: 60, sides: 10 }).turn('Z', -90).at(220, 170, 0),
    cone(30, 60, '#2f3550', 'shiny').turn('Z', -90).at(340, 170, 0),
    box(12, 300, 26, '#2f3550').turn('X', 20).at(352, 30, 50),
    box(170, 16, 1050, '#e0663c', 'shiny').at(70, 258, 0),
    ...bothSides((side) =>
      box(12, 130, 12, '#8d8794')
        .turn('X', side * 14)
        .at(70, 140, side * 120),
    ),
    box(130, 70, 110, colors.glass, 'shiny').at(50, 205, 0),
    box(110, 10, 360, '#e0663c', 'shiny').at(-270, 185, 0),
    slab(
      [
        [-330, 180],
        [-320, 330],
        [-260, 330],
        [-200, 200],
      ],
      14,
      '#e0663c',
      'shiny',
    ),
    ...bothSides((side) =>
      cylinder(38, 24, colors.rubber)
        .at(0, -12, 0)
        .turn('X', 90)
        .at(110, 38, side * 120),
    ),
    ...bothSides((side) =>
      box(12, 100, 12, '#8d8794')
        .turn('X', side * -35)
        .at(110, 45, side * 108),
    ),
    cylinder(20, 16, colors.rubber).at(0, -8, 0).turn('X', 90).at(-270, 100, 0),
  ],
};

const tyres: Model = {
  shapes: [0, 1, 2].map((floor) =>
    cylinder(62, 38, floor === 1 ? '#e94b35' : floor === 2 ? '#f3ead9' : '#2e2b39', 'dull', { sides: 12 }).at(
      (floor % 2) * 5,
      floor * 40,
      0,
    ),
  ),
};

/**
 * Each section starts with the radius at which the last one ends. They droop by 6 degrees, which
 * over a length of 80 is about the 9 that each is set lower.
 */
const windsock: Model = {
  shapes: [
    cylinder(12, 620, '#f3ead9', 'dull', { sides: 6 }),
    ...[0, 1, 2, 3].map((part) =>
      cylinder(48 - part * 8, 80, part % 2 ? '#f3ead9' : '#ff5a1f', 'dull', { top: 40 - part * 8, sides: 8 })
        .turn('Z', -96)
        .at(part * 80, 590 - part * 9, 0),
    ),
  ],
};

const lamp: Model = {
  shapes: [cylinder(16, 22, '#2e2b39', 'dull', { sides: 6 }), ball(17, '#ffd27a', 'glow', 0).at(0, 32, 0)],
};

/** Shows the way to the next nut. */
const arrow: Model = {
  shapes: [
    cylinder(20, 80, '#ffd54a', 'dull', { sides: 8 }).at(0, -70, 0),
    cone(50, 84, '#ffd54a', 'dull', 8).at(0, 10, 0),
  ].map((shape) => shape.turn('Z', -36)),
};

const smoke: Model = { shapes: [ball(44, '#f4eaf0')] };
/**
 * As far to the sides as the wheels of the car, 82, and nearly as wide as its tyres.
 */
const skidMarks: Model = { shapes: bothSides((side) => box(130, 1, 28, '#2b2934').at(0, 0, side * 82)) };

/**
 * The exported key "cone" is the traffic cone, not the imported helper of that name.
 */
export const airfield = {
  car,
  cone: trafficCone,
  nut,
  runway,
  apron,
  grass,
  tufts,
  hills,
  grove,
  pine,
  hangar,
  tower,
  airplane,
  tyres,
  windsock,
  lamp,
  arrow,
  smoke,
  skid_marks: skidMarks,
} satisfies Record<string, Model>;
