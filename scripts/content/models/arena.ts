/*
 * Builds the models for fights on a roof: robots with their clips, what flies and bursts around
 * them, the roof itself and the city below. Limbs are parts that hang from a pivot, so that clips
 * can swing them, and the steps of a walk are shared and mirrored between the limbs. The roof is
 * laid out from one radius, which its tiles, edge and body all use. The city is scattered in rings
 * around it, with windows on the sides that face the middle.
 */
import { makeRandom } from '../art/draw';
import type { Model, Part } from './Model';
import { ball, bothSides, box, cone, cylinder, pane, ring, type Shape, slab } from './Shape';

/* A roof high over a city at night, and the robots that fight on it. */

const colors = {
  white: '#eef0ff',
  steel: '#8f97c9',
  dark: '#2a2757',
  cyan: '#26d9ff',
  pink: '#ff3d9a',
  orange: '#ff8a2a',
  yellow: '#ffd94a',
};

/**
 * The pivot is the hip, and the shapes hang below it: the foot starts at -38, which puts its sole
 * on the ground at Y 0. Negative sides are on the left.
 */
const leg = (name: string, side: number): Part => ({
  name,
  pivot: [0, 38, side * 17],
  shapes: [box(16, 26, 15, colors.steel).at(0, -28, 0), box(34, 13, 22, colors.white).at(5, -38, 0)],
});
/**
 * Forward, back through the middle, then backward, around Z. The first and last places are equal,
 * so the movement repeats without a jump.
 */
const steps = [
  [0, 0, 0],
  [0, 0, 38],
  [0, 0, 0],
  [0, 0, -38],
  [0, 0, 0],
] as const;

/**
 * The body and the legs are separate parts, so in Idle the body rises while the feet stay on the
 * ground. In Run the right leg gets the steps with Z negated and swings against the left one, and
 * the body bounces twice, once for each step. Its turns have three places and its moves five; both
 * are spread over the same 0.45 seconds. The constant -6 around Z leans it ahead.
 */
const hero: Model = {
  parts: [
    {
      name: 'Body',
      pivot: [0, 38, 0],
      shapes: [
        cylinder(30, 12, colors.dark, 'dull', { sides: 10 }),
        ball(40, colors.white, 'shiny', 2).stretch(1, 1.05, 1).at(0, 42, 0),
        // Its face is a window with two eyes.
        ball(33, colors.dark, 'shiny', 2).stretch(0.72, 0.72, 0.95).at(19, 48, 0),
        ...bothSides((side) => box(6, 15, 8, colors.cyan, 'glow').at(41, 42, side * 11)),
        ...bothSides((side) =>
          cylinder(11, 9, colors.cyan, 'shiny', { sides: 10 })
            .turn('X', side * 90)
            .at(0, 44, side * 36),
        ),
        cylinder(3, 24, colors.steel, 'dull', { sides: 5 }).at(-8, 80, 0),
        ball(8, colors.cyan, 'glow', 1).at(-8, 107, 0),
        // The blaster.
        box(46, 15, 15, colors.steel, 'shiny').at(22, 18, 48),
        box(12, 9, 9, colors.cyan, 'glow').at(44, 21, 48),
        box(22, 22, 14, colors.white, 'shiny').at(-2, 14, -48),
      ],
    },
    leg('LegLeft', -1),
    leg('LegRight', 1),
  ],
  clips: [
    {
      name: 'Idle',
      seconds: 1.6,
      motions: [
        {
          part: 'Body',
          moved: [
            [0, 0, 0],
            [0, 4, 0],
            [0, 0, 0],
          ],
        },
      ],
    },
    {
      name: 'Run',
      seconds: 0.45,
      motions: [
        { part: 'LegLeft', turned: steps },
        { part: 'LegRight', turned: steps.map(([x, y, z]) => [x, y, -z] as const) },
        {
          part: 'Body',
          moved: [
            [0, 0, 0],
            [0, 7, 0],
            [0, 0, 0],
            [0, 7, 0],
            [0, 0, 0],
          ],
          turned: [
            [4, 0, -6],
            [-4, 0, -6],
            [4, 0, -6],
          ],
        },
      ],
    },
  ],
};

/** Small and slow, with six legs. */
const crawler: Model = {
  parts: [
    {
      name: 'Body',
      pivot: [0, 24, 0],
      shapes: [
        ball(42, '#c2408f', 'shiny', 2).stretch(1.1, 0.72, 1),
        ...[-24, 0, 24].map((x) => cone(8, 22, colors.steel, 'dull', 5).at(x - 8, 24 - Math.abs(x) * 0.2, 0)),
        box(8, 9, 34, colors.pink, 'glow').at(40, 2, 0),
      ],
    },
    ...['LegsA', 'LegsB'].map(
      (name, turn): Part => ({
        name,
        pivot: [0, 18, 0],
        shapes: bothSides((side) =>
          [-26, 0, 26]
            .filter((_, index) => (index + (side > 0 ? 1 : 0)) % 2 === turn)
            .map((x) =>
              box(9, 9, 32, colors.steel)
                .turn('X', side * 32)
                .at(x, -9, side * 46),
            ),
        ).flat(),
      }),
    ),
  ],
  clips: [
    {
      name: 'Walk',
      seconds: 0.4,
      motions: [
        {
          part: 'LegsA',
          turned: [
            [0, 14, 0],
            [0, -14, 0],
            [0, 14, 0],
          ],
        },
        {
          part: 'LegsB',
          turned: [
            [0, -14, 0],
            [0, 14, 0],
            [0, -14, 0],
          ],
        },
        {
          part: 'Body',
          moved: [
            [0, 0, 0],
            [0, 4, 0],
            [0, 0, 0],
          ],
        },
      ],
    },
  ],
};

/** Fast, but a single shot is enough for it. */
const drone: Model = {
  shapes: [
    ball(30, '#6a86e8', 'shiny', 1).at(0, 80, 0),
    ball(15, colors.yellow, 'glow', 1).at(22, 80, 0),
    cone(12, 32, colors.steel, 'dull', 6).turn('X', 180).at(0, 60, 0),
  ],
  parts: [
    {
      name: 'Ring',
      pivot: [0, 82, 0],
      shapes: [
        ring(52, 6, colors.steel, 'shiny', { sides: 14, around: 5 }),
        ...[0, 60, 120].map((angle) => box(100, 4, 9, colors.steel).turn('Y', angle)),
        ...[0, 120, 240].map((angle) =>
          box(12, 14, 14, colors.yellow, 'glow').at(52, -7, 0).turn('Y', angle),
        ),
      ],
    },
  ],
  clips: [
    {
      name: 'Walk',
      seconds: 0.8,
      motions: [
        {
          part: 'Ring',
          turned: [0, 90, 180, 270, 360].map((angle) => [0, angle, 0] as const),
        },
      ],
    },
  ],
};

/**
 * Arms and legs hang from their pivots as for the hero, with the soles at Y 0. Each arm swings
 * with the leg of the other side, by 38 times 0.6, or 22.8 degrees. The arms are parts of their
 * own beside the body, so they don't follow when it sways.
 */
const brute: Model = {
  parts: [
    {
      name: 'Body',
      pivot: [0, 56, 0],
      shapes: [
        slab(
          [
            [-46, 0],
            [-58, 74],
            [-30, 100],
            [34, 100],
            [60, 66],
            [44, 0],
          ],
          120,
          '#d8582f',
          'shiny',
          10,
        ),
        box(14, 14, 76, colors.orange, 'glow').at(48, 66, 0),
        box(20, 26, 60, colors.dark).at(44, 22, 0),
        ...bothSides((side) => cylinder(12, 40, colors.dark, 'dull', { sides: 8 }).at(-36, 92, side * 30)),
        ...bothSides((side) => ball(10, colors.orange, 'glow', 1).at(-36, 132, side * 30)),
      ],
    },
    ...bothSides(
      (side): Part => ({
        name: side < 0 ? 'ArmLeft' : 'ArmRight',
        pivot: [0, 130, side * 80],
        shapes: [
          ball(28, colors.steel, 'shiny', 1),
          box(26, 60, 26, colors.dark).at(6, -72, 0),
          box(50, 42, 46, '#d8582f', 'shiny').at(12, -106, 0),
        ],
      }),
    ),
    ...bothSides(
      (side): Part => ({
        name: side < 0 ? 'LegLeft' : 'LegRight',
        pivot: [0, 56, side * 32],
        shapes: [box(34, 40, 34, colors.dark).at(0, -40, 0), box(60, 20, 44, colors.steel).at(6, -56, 0)],
      }),
    ),
  ],
  clips: [
    {
      name: 'Walk',
      seconds: 0.9,
      motions: [
        ...(['LegLeft', 'ArmRight'] as const).map((part) => ({
          part,
          turned: steps.map(([x, y, z]) => [x, y, z * 0.6] as const),
        })),
        ...(['LegRight', 'ArmLeft'] as const).map((part) => ({
          part,
          turned: steps.map(([x, y, z]) => [x, y, z * -0.6] as const),
        })),
        {
          part: 'Body',
          turned: [
            [4, 0, 0],
            [-4, 0, 0],
            [4, 0, 0],
          ],
        },
      ],
    },
  ],
};

/**
 * Lowered by half its height, because a box stands on the origin and this should be centred on it.
 */
const laser: Model = { shapes: [box(70, 12, 12, colors.cyan, 'glow').at(0, -6, 0)] };
/**
 * Two cones base to base at Y 26. The lower one is turned over before it is raised, so its tip
 * ends at 0.
 */
const spark: Model = {
  shapes: [
    cone(17, 26, colors.yellow, 'glow', 4).at(0, 26, 0),
    cone(17, 26, colors.yellow, 'glow', 4).turn('X', 180).at(0, 26, 0),
  ],
};
const debris: Model = { shapes: [box(20, 20, 20, colors.orange, 'glow').at(0, -10, 0)] };
/**
 * Two glowing colours make this two meshes.
 */
const shockwave: Model = {
  shapes: [ring(100, 5, colors.cyan, 'glow', { sides: 40 }), ring(86, 2, '#7a6bff', 'glow', { sides: 40 })],
};

/**
 * Measured to the middle of a side, not to a corner; the corners are farther out, at about 1245.
 */
const roofRadius = 1150;
/** Inside the eight sides of the roof. */
const isOnRoof = (x: number, z: number, radius: number): boolean =>
  [0, 1, 2, 3].every(
    (side) => Math.abs(x * Math.cos((side * Math.PI) / 4) + z * Math.sin((side * Math.PI) / 4)) < radius,
  );
/**
 * A cylinder takes the distance to its corners, hence the division by the cosine of half a side's
 * angle: 1150 becomes about 1245. The turn brings the middles of the sides onto the axes, where
 * isOnRoof expects them. Another value for below makes the base wider or narrower than the top.
 */
const octagon = (radius: number, height: number, color: string, finish?: Shape['finish'], below = radius) =>
  cylinder(below / Math.cos(Math.PI / 8), height, color, finish, {
    top: radius / Math.cos(Math.PI / 8),
    sides: 8,
  }).turn('Y', 22.5);

const roof: Model = (() => {
  const tileSize = 150;
  const tiles: Shape[] = [];
  for (let x = -8; x <= 8; x++)
    for (let z = -8; z <= 8; z++) {
      // Tests the middle of the tile against 1060. Along an axis, the tile at 1050 stays and ends
      // at 1121.5, just before the inner face of the edge at 1127.
      if (!isOnRoof(x * tileSize, z * tileSize, roofRadius - 90)) continue;
      // Marks a ring of 16 tiles. The middle and its four direct neighbours are too near, at 0 and
      // 1, and the diagonal at (2, 2) is too far, at 2.83.
      const isMarked = Math.hypot(x, z) < 2.3 && Math.hypot(x, z) > 1.2;
      const shades = ['#6b6888', '#706d8e', '#666383'];
      // The remainder of a negative number is negative and would find no shade, so the absolute
      // value is taken first.
      const color = isMarked ? '#8a87ab' : shades[Math.abs(x * 7 + z * 3) % 3]!;
      // The gaps of 7 between the tiles let the glowing octagon shine through, whose top is at -6.
      tiles.push(pane(tileSize - 7, tileSize - 7, color).at(x * tileSize, 0, z * tileSize));
    }
  const edge = [0, 1, 2, 3, 4, 5, 6, 7].flatMap((side) => {
    // The side of an octagon at this distance from the middle, about 944. Each piece is first
    // moved out along X and then turned, which carries it around the roof; the other way round,
    // all eight would end up in one place.
    const length = 2 * (roofRadius - 10) * Math.tan(Math.PI / 8);
    return [
      box(26, 40, length, '#4a4590')
        .at(roofRadius - 10, -10, 0)
        .turn('Y', side * 45),
      box(8, 8, length - 20, side % 2 ? colors.cyan : colors.pink, 'glow')
        .at(roofRadius - 10, 30, 0)
        .turn('Y', side * 45),
    ];
  });
  // From the top down: the tiles at 0, the glowing layer from -6 to -8, the dark base down to -58
  // and the building under it, which ends at -1860.
  return {
    shapes: [
      octagon(roofRadius, 50, '#262250').at(0, -58, 0),
      octagon(roofRadius - 70, 2, '#2a1a80', 'glow').at(0, -8, 0),
      octagon(roofRadius - 120, 1800, '#1c1942').at(0, -1860, 0),
      ...tiles,
      ...edge,
    ],
  };
})();

/** Robots come out of it, along X. */
const gate: Model = {
  shapes: [
    ...bothSides((side) => box(60, 210, 44, '#5d58a0').at(0, 0, side * 120)),
    box(70, 44, 290, '#5d58a0').at(0, 200, 0),
    ...bothSides((side) => box(10, 190, 10, colors.pink, 'glow').at(32, 8, side * 96)),
    box(10, 10, 200, colors.pink, 'glow').at(32, 190, 0),
    box(8, 190, 190, '#3a0d4a', 'glow').at(0, 4, 0),
  ],
};

/**
 * The glowing band has a radius of 49 around a shaft of 46, or it would be hidden inside. The cap
 * starts at 150, within the shaft that ends at 154, so there is no gap.
 */
const pillar: Model = {
  shapes: [
    cylinder(62, 24, '#4a4590', 'dull', { sides: 8 }),
    cylinder(46, 130, '#5d57ad', 'shiny', { sides: 8 }).at(0, 24, 0),
    cylinder(49, 9, colors.cyan, 'glow', { sides: 8 }).at(0, 116, 0),
    cylinder(56, 18, '#5d58a0', 'dull', { sides: 8, top: 44 }).at(0, 150, 0),
  ],
};

/** Towers all around, from far below. */
const city: Model = (() => {
  const random = makeRandom(23);
  const shapes: Shape[] = [];
  // Each glowing colour becomes a mesh of its own, so the windows of the whole city take no more
  // than four.
  const lights = ['#ffb45a', '#ff5fb0', '#4fd6ff', '#a58bff'];
  for (let ring = 0; ring < 4; ring++) {
    // 16, 23, 30 and 37 towers: the outer rings are longer and need more.
    const count = 16 + ring * 7;
    for (let index = 0; index < count; index++) {
      // Shifts a tower by up to a quarter of its share of the circle, so neighbours stay at least
      // half a share apart.
      const angle = ((index + random(-0.25, 0.25)) / count) * 2 * Math.PI;
      const distance = 1900 + ring * 850 + random(-150, 150);
      const [x, z] = [Math.cos(angle) * distance, Math.sin(angle) * distance];
      const width = random(260, 460);
      // The first ring stays below -250, under the roof. Farther ones are raised more, and the
      // last can reach 740.
      const top = random(-900, -250) + ring * random(100, 330);
      // All towers stand at -2600, whatever their top is.
      const height = top + 2600;
      // Turning around Y by a positive angle goes from X towards negative Z, against the way the
      // angle is measured here, hence the minus. Afterwards the negative X side of a tower faces
      // the middle.
      const turn = (angle * -180) / Math.PI;
      const color = ['#2a2560', '#322a6c', '#241f55'][index % 3]!;
      shapes.push(box(width, height, width, color).turn('Y', turn).at(x, -2600, z));
      shapes.push(
        box(width * 0.5, 60, width * 0.4, '#3d3580')
          .turn('Y', turn)
          .at(x, top, z),
      );
      // Windows on the side that one sees, and a light along the roof of some.
      const light = lights[Math.floor(random(0, 4))]!;
      for (let floor = 1; floor < 7; floor++) {
        if (random(0, 1) < 0.3) continue;
        // At most 0.8 of the width, while the shift below shares out what is left of 0.85. A
        // window 200 long on a width of 400 moves by up to 70 and stays on the wall.
        const length = width * random(0.25, 0.8);
        shapes.push(
          pane(20, length, light, 'glow')
            .turn('Z', 90)
            .at(-width / 2 - 4, 0, random(-0.5, 0.5) * (width * 0.85 - length))
            .turn('Y', turn)
            .at(x, top - floor * 110, z),
        );
      }
      // The band is 10 wider than the tower, so it stands out by 5 on each side.
      if (index % 4 === 0)
        shapes.push(
          box(width + 10, 10, width + 10, light, 'glow')
            .turn('Y', turn)
            .at(x, top - 30, z),
        );
    }
  }
  return { shapes };
})();

export const arena = {
  hero,
  crawler,
  drone,
  brute,
  laser,
  spark,
  debris,
  shockwave,
  roof,
  gate,
  pillar,
  city,
} satisfies Record<string, Model>;
