/*
 * Draws ships, rocks, shots, explosions, the sky and a planet, mostly from simple outlines with
 * computed corners. Irregular shapes take their numbers from generators with fixed seeds, so they
 * come out the same on every run, provided the order of the calls stays the same. Pictures that
 * must face right are drawn upwards first and then turned by lookingRight().
 */
import {
  box,
  enlarged,
  flat,
  ink,
  inside,
  line,
  makeRandom,
  moved,
  oval,
  type Picture,
  picture,
  scaled,
  shine,
  solid,
  tone,
  turned,
} from './draw';

/* Ships look upwards. */

const ship = (hull: string): Picture =>
  picture(
    76,
    72,
    solid('M26 44L4 56V66L28 60Z', tone(hull, -0.15), '', 3),
    solid('M50 44L72 56V66L48 60Z', tone(hull, -0.15), '', 3),
    line('M6 54V38M70 54V38', ink, 8) + line('M6 54V39M70 54V39', '#c3cbdc', 3),
    solid(box(26, 58, 9, 10, 2) + box(41, 58, 9, 10, 2), '#6f7896', '', 2),
    solid('M38 3Q54 20 52 62H24Q22 20 38 3Z', hull, flat('M20 50H56V56H20Z', '#ffffff', 0.65)),
    solid('M38 18Q47 26 45 40Q38 45 31 40Q29 26 38 18Z', '#9fe3ff', shine(35, 28, 2.5, 5, 10), 3),
  );

const raider = (): Picture =>
  picture(
    72,
    64,
    solid(
      'M36 60L24 40L4 46V12L22 20L36 6L50 20L68 12V46L48 40Z',
      '#a14fd1',
      flat('M36 60L30 30H42Z', '#ffffff', 0.2),
    ),
    solid(oval(36, 28, 9, 10), '#ffd84a', shine(33, 24, 3, 2), 3),
    line('M4 44V56M68 44V56', ink, 8) + line('M4 45V55M68 45V55', '#ffd84a', 3),
  );

/**
 * The dome comes first so that the hull covers its lower edge. The two inner lamps sit 4 lower
 * than the outer ones, at 38 instead of 34, to follow the curve of the hull.
 */
const ufo = (color: string): Picture =>
  picture(
    80,
    56,
    solid('M22 26Q22 4 40 4Q58 4 58 26Z', '#9fe3ff', shine(33, 13, 5, 3), 3),
    solid(oval(40, 32, 37, 15), color, flat(oval(40, 24, 30, 7), '#ffffff', 0.25), 4),
    ...[14, 31, 49, 66].map((x) => solid(oval(x, 34 + (x > 20 && x < 60 ? 4 : 0), 4), '#ffe27a', '', 1)),
    flat(oval(40, 50, 14, 3.5), '#ffe27a', 0.7),
  );

const meteor = (size: number, seed: number, color = '#a8836b'): Picture => {
  const random = makeRandom(seed);
  const middle = size / 2;
  const corners = 10;
  // Corners are 36 degrees apart, each at 82 to 100 percent of the largest radius. The 3 taken off
  // leaves room for the outline: at a size of 84 they lie about 32 to 39 from the middle.
  const outline = `M${Array.from({ length: corners }, (_, index) => {
    const angle = (index * 2 * Math.PI) / corners;
    const radius = (middle - 3) * random(0.82, 1);
    return `${(middle + Math.cos(angle) * radius).toFixed(1)} ${(middle + Math.sin(angle) * radius).toFixed(1)}`;
  }).join('L')}Z`;
  // Position and radius are fractions of the meteor's size. The lighter oval is shifted and
  // clipped to the dark one, which leaves a dark crescent at the upper left that looks like depth.
  const crater = (x: number, y: number, radius: number) => {
    const at = oval(x * size, y * size, radius * size);
    return flat(at, tone(color, -0.35)) + inside(at, moved(1.5, 2.5, flat(at, tone(color, -0.2))));
  };
  return picture(
    size,
    size,
    solid(
      outline,
      color,
      crater(0.36, 0.38, 0.13) + crater(0.64, 0.6, 0.1) + crater(0.4, 0.72, 0.07) + crater(0.68, 0.3, 0.06),
      size / 11,
    ),
  );
};

const laser = (color: string): Picture =>
  picture(
    14,
    40,
    flat(box(0, 0, 14, 40, 7), color, 0.45),
    flat(box(3, 3, 8, 34, 4), color),
    flat(box(5, 6, 4, 26, 2), '#ffffff', 0.95),
  );

const explosion = (step: number): Picture => {
  // Twenty corners alternate between the full radius and 0.68 of it, which gives ten points. The
  // turn is in radians and keeps the points of stacked bursts from lining up.
  const burst = (radius: number, color: string, turn: number) =>
    flat(
      `M${Array.from({ length: 20 }, (_, corner) => {
        const angle = (corner * Math.PI) / 10 + turn;
        const reach = corner % 2 ? radius * 0.68 : radius;
        return `${(56 + Math.cos(angle) * reach).toFixed(1)} ${(56 + Math.sin(angle) * reach).toFixed(1)}`;
      }).join('L')}Z`,
      color,
    );
  // Sparks fly out by 9 per step and shrink. At step 4 they are 52 from the middle with a radius
  // of 2, just inside the picture's 56; a further step would carry them out of it.
  const sparks = Array.from({ length: 9 }, (_, index) =>
    turned(
      index * 40 + 12,
      56,
      56,
      flat(oval(56, 56 - 16 - step * 9, Math.max(1, 6 - step)), index % 2 ? '#ffe27a' : '#ff8a4a'),
    ),
  );
  // Indexed by step: three growing bursts, a ring of smoke, then loose puffs. The ring needs the
  // evenodd rule, without which the inner oval would be filled too.
  const layers = [
    [burst(24, '#ffe27a', 0), burst(14, '#ffffff', 0.2)],
    [burst(42, '#ff8a4a', 0.1), burst(32, '#ffe27a', 0.3), burst(18, '#ffffff', 0)],
    [burst(52, '#f2553d', 0.2), burst(42, '#ff8a4a', 0.4), burst(26, '#ffe27a', 0.1)],
    [
      `<path d="${oval(56, 56, 44)}${oval(56, 56, 26)}" fill="#7a4a5c" fill-rule="evenodd" opacity="0.8"/>`,
      flat(oval(34, 36, 12) + oval(80, 46, 14) + oval(50, 82, 13), '#ff8a4a', 0.8),
    ],
    [flat(oval(30, 34, 10) + oval(84, 44, 11) + oval(50, 88, 9) + oval(62, 20, 7), '#7a4a5c', 0.5)],
  ];
  return picture(112, 112, ...(layers[step] ?? []), ...sparks);
};

/** A flat puff of gas around the origin. */
const puff = (radius: number, random: ReturnType<typeof makeRandom>): string => {
  const corners = 9;
  const points = Array.from({ length: corners }, (_, corner) => {
    const angle = (corner * 2 * Math.PI) / corners;
    const reach = radius * random(0.78, 1.12);
    return [Math.cos(angle) * reach * 1.7, Math.sin(angle) * reach] as const;
  });
  // Through the middles between the corners, which makes it round.
  const middle = (corner: number) => {
    // The remainder wraps around, so middle(9) is the same point as middle(0) and the outline
    // closes without a gap.
    const [from, to] = [points[corner % corners]!, points[(corner + 1) % corners]!];
    return `${((from[0] + to[0]) / 2).toFixed(1)} ${((from[1] + to[1]) / 2).toFixed(1)}`;
  };
  // Each curve bends towards a corner and ends halfway to the next. Neighboring curves share their
  // direction at those points, so no kinks appear.
  const curves = points.map((_, corner) => {
    const [x, y] = points[(corner + 1) % corners]!;
    return `Q${x.toFixed(1)} ${y.toFixed(1)} ${middle(corner + 1)}`;
  });
  return `M${middle(0)}${curves.join('')}Z`;
};

/** The sky between the stars: it repeats in both directions. */
const nebula = (): Picture => {
  // The clouds and stars share this generator. Each cloud takes 36 numbers before the first star
  // is placed, so adding or removing one moves all the stars.
  const random = makeRandom(29);
  // Nine copies, one picture size apart, fill in what crosses an edge. The cloud at x = 1150 can
  // reach past 1280, and its copy at -130 continues it on the left. The content is made once, so
  // the copies match.
  const repeated = (x: number, y: number, content: string) =>
    [-1280, 0, 1280]
      .flatMap((shiftX) => [-720, 0, 720].map((shiftY) => moved(x + shiftX, y + shiftY, content)))
      .join('');
  const clouds = [
    [250, 170, 150, '#4a3aa8'],
    [900, 520, 170, '#34409c'],
    [1150, 120, 110, '#7a3a8f'],
    [560, 640, 100, '#2b6a9c'],
    [640, 250, 80, '#3d3690'],
  ] as const;
  // Four puffs of shrinking size lie on top of each other. At an opacity of 0.24 each, they add up
  // to about two thirds in the middle and fade outwards.
  const gas = clouds.map(([x, y, size, color]) =>
    repeated(
      x,
      y,
      [1, 0.72, 0.46, 0.24].map((part) => flat(puff(size * part, random), color, 0.24)).join(''),
    ),
  );
  const stars = Array.from({ length: 150 }, (_, index) => {
    const [x, y] = [random(8, 1272), random(8, 712)];
    // Ten of the 150 stars are crosses. They reach 7 from their middle and all stars keep 8 from
    // the edges, so none needs repeating.
    if (index % 15 === 0)
      return flat(
        `M${x} ${y - 7}Q${x} ${y} ${x + 7} ${y}Q${x} ${y} ${x} ${y + 7}Q${x} ${y} ${x - 7} ${y}Q${x} ${y} ${x} ${y - 7}Z`,
        '#ffe9b8',
      );
    return flat(oval(x, y, random(0.8, 1.9)), index % 5 ? '#ffffff' : '#ffe9b8', random(0.4, 0.95));
  });
  return picture(1280, 720, flat('M0 0H1280V720H0Z', '#15173c'), ...gas, ...stars);
};

/**
 * Margins and line width don't grow with the size, so the ring is 4 wide at both 112 and 330.
 * Enlarging the small one would make it almost 12.
 */
const bubble = (size: number): Picture => {
  const middle = size / 2;
  return picture(
    size,
    size,
    flat(oval(middle, middle, middle - 3), '#7fe4ff', 0.18),
    `<path d="${oval(middle, middle, middle - 4)}" fill="none" stroke="#b8f2ff" stroke-width="4" opacity="0.75"/>`,
    shine(size * 0.28, size * 0.25, size / 8, size / 19),
  );
};

/** A home to watch over: with trees, a house, and room for a ship on the right. */
const planet = (): Picture => {
  // The 42 left around the ground must hold whatever stands on it. A tree of size 1.2 is 40.8 high
  // and sunk by 4, so it ends about 37 above the ground.
  const middle = 120;
  const radius = 78;
  const ground = oval(middle, middle, radius);
  /** What is on the ground at an angle, drawn upwards from 0. */
  const stand = (angle: number, content: string) =>
    turned(angle + 90, middle, middle, moved(middle, middle - radius + 4, content));
  const tree = (angle: number, size: number) =>
    stand(
      angle,
      scaled(
        size,
        size,
        solid(box(-3.5, -14, 7, 16, 1), '#8a5b3d', '', 1) +
          solid(oval(0, -22, 11, 12), '#5fc35a', shine(-4, -27, 3, 2), 3),
      ),
    );
  const house =
    solid(box(-13, -20, 26, 22, 2), '#ffeed6', flat(box(-4, -12, 9, 16, 1), '#a8673a'), 3) +
    solid('M-18 -18L0 -35L18 -18Z', '#f2553d', '', 3);
  const earth =
    flat(oval(middle, middle, radius - 12), '#7c4f31') +
    flat(oval(middle, middle, radius - 16), '#a9714b') +
    flat(oval(middle, middle, 34), '#96613d');
  // The stones lie 45 to 53 from the middle, within the layer between 34 and 62.
  const stones = [20, 80, 130, 200, 255, 320].map((angle, index) =>
    turned(
      angle,
      middle,
      middle,
      flat(box(middle - 9, middle - 53, 17, 8, 3), index % 2 ? '#bd8a63' : '#8f5c3a'),
    ),
  );
  // Trees and house come before the ground, which covers their feet. The trees' angles leave the
  // right side, around 0, free for the platform, which is drawn last to lie on the grass.
  return picture(
    2 * middle,
    2 * middle,
    ...[55, 95, 150, 215, 262, 308].map((angle, index) => tree(angle, index % 2 ? 0.95 : 1.2)),
    stand(182, house),
    solid(ground, '#6cc04a', earth + stones.join(''), 0),
    // Where the ship stands.
    stand(0, solid(box(-24, -9, 48, 12, 3), '#c3cbdc', '', 3)),
  );
};

/** Things that turn in a game look to the right at an angle of 0. */
const lookingRight = ({ width, height, content }: Picture): Picture =>
  picture(height, width, moved(height, 0, turned(90, 0, 0, content)));

/**
 * Turning swaps width and height: the laser of 14 by 40 becomes 40 by 14. The turn alone would put
 * it left of x = 0, so lookingRight() moves it back by the old height.
 */
export const space: Record<string, Picture> = {
  ship_blue_right: lookingRight(enlarged(ship('#3f8ff2'), 1.15)),
  laser_cyan_right: lookingRight(laser('#3fe0f2')),
  nebula: nebula(),
  ship_green: ship('#5fc35a'),
  ship_blue: ship('#3f8ff2'),
  raider_purple: raider(),
  ufo_red: ufo('#f2553d'),
  meteor_big: meteor(84, 5),
  meteor_medium: meteor(56, 9),
  meteor_small: meteor(34, 14),
  laser_cyan: laser('#3fe0f2'),
  laser_red: laser('#ff5a6e'),
  ...Object.fromEntries(
    ['a', 'b', 'c', 'd', 'e'].map((name, step) => [`explosion_${name}`, explosion(step)]),
  ),
  shield: bubble(112),
  shield_large: bubble(330),
  planet: planet(),
};
