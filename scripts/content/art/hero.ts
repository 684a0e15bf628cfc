/*
 * Draws one figure in many poses: a pose states what differs, and draw() fills in the rest from
 * its defaults. The feet are placed apart from the body, so the body can rise and lean while they
 * stay put. The exported record holds the normal poses and three of them again at three times the
 * size.
 */
import {
  box,
  enlarged,
  eye,
  flat,
  ink,
  line,
  moved,
  oval,
  type Picture,
  picture,
  scaled,
  shine,
  solid,
  turned,
} from './draw';

interface Pose {
  /** Where the feet are: x and y of each, from where they stand. */
  readonly feet?: readonly [number, number, number, number];
  /** How far the body is above where it stands. */
  readonly rise?: number;
  /**
   * In degrees around a point near the feet; above 0 the head tips to the right, the way the hero
   * walks.
   */
  readonly lean?: number;
  /** Angles of the arms, hanging down at 0. */
  readonly arms?: readonly [number, number];
  readonly face?: 'front' | 'side' | 'blink' | 'hurt' | 'happy';
  /** The angle of the scarf's end in the wind. */
  readonly scarf?: number;
}

const skin = '#5fc35a';
const cloth = '#f2553d';

const foot = (x: number, y: number): string => solid(box(x - 9, y - 9, 20, 12, 6), '#7a4a35', '', 3);
/**
 * Turns around the shoulder at x, y. Angles above 0 swing the hand to the left and those below 0
 * to the right, so 12 and -12 spread both arms a little, and 135 and -135 raise them.
 */
const arm = (x: number, y: number, angle: number): string =>
  turned(angle, x, y, solid(box(x - 5, y - 3, 10, 20, 5), '#4fb04c', '', 3));

const eyes = (face: Pose['face']): string => {
  switch (face) {
    case 'blink':
      return line(`M25 31q6 4 12 0M43 31q6 4 12 0`);
    case 'happy':
      return line(`M25 32q6 -9 12 0M43 32q6 -9 12 0`);
    case 'hurt':
      return line(`M26 25l9 7l-9 7M54 25l-9 7l9 7`);
    case 'side':
      return eye(40, 30, 8, 0.35) + eye(55, 30, 7, 0.35);
    default:
      return eye(31, 30, 8.5, 0.1) + eye(49, 30, 8.5, -0.1);
  }
};

function draw({
  feet = [0, 0, 0, 0],
  rise = 0,
  lean = 0,
  arms = [12, -12],
  face = 'front',
  scarf = 0,
}: Pose): Picture {
  const body = 'M40 9C58 9 65 22 65 40C65 58 58 69 40 69C22 69 15 58 15 40C15 22 22 9 40 9Z';
  const belly = flat(oval(face === 'side' ? 46 : 40, 60, 15, 14), '#b9ea8f');
  const mouth = face === 'hurt' ? 'M36 44q4 -4 8 0' : face === 'side' ? 'M46 42q5 3 9 -1' : 'M35 42q5 5 10 0';
  // The end points left from its pivot at the neck, so angles above 0 lift it, as in the fall, and
  // those below 0 let it drop, as in the jump.
  const tail = turned(scarf, 18, 52, solid('M20 48C10 46 6 52 -1 50L2 62C9 62 13 58 21 58Z', cloth, '', 3));
  const leaf = solid('M40 10C38 4 42 0 52 1C52 8 47 11 40 10Z', '#8fe06b', '', 2);
  // The first arm, the scarf's end and the leaf are partly hidden by the body; the second arm
  // comes last, in front of it.
  const figure = [
    arm(18, 50, arms[0]),
    tail,
    leaf,
    solid(body, skin, belly + shine(27, 19, 8, 4)),
    solid('M15 47Q40 59 65 47L64 54Q40 66 16 54Z', cloth, '', 3),
    eyes(face),
    face === 'happy' ? solid('M32 41H48Q47 52 40 52Q33 52 32 41Z', '#a8324a', '', 2) : line(mouth, ink, 2.5),
    arm(62, 50, arms[1]),
  ].join('');
  // Y grows downwards, so a raised foot has a negative value: -4 lifts it from 75 to 71.
  const [leftX, leftY, rightX, rightY] = feet;
  const whole = [
    foot(29 + leftX, 75 + leftY),
    foot(50 + rightX, 75 + rightY),
    turned(lean, 40, 70, moved(0, 1 - rise, figure)),
  ];
  // Room for the leaf and the scarf.
  return picture(80, 80, moved(6, 9, scaled(0.88, 0.88, ...whole)));
}

/** A little forest spirit with a scarf. */
const poses: Record<string, Picture> = {
  character_green_front: draw({}),
  character_green_idle_a: draw({ face: 'side' }),
  character_green_idle_b: draw({ face: 'side', rise: -1.5, scarf: 4 }),
  character_green_walk_a: draw({ face: 'side', feet: [-7, 0, 7, -4], lean: 5, arms: [50, -40], scarf: 12 }),
  character_green_walk_b: draw({ face: 'side', feet: [2, -5, 0, 0], rise: 3, lean: 5, scarf: 22 }),
  character_green_walk_c: draw({ face: 'side', feet: [9, -4, -9, 0], lean: 5, arms: [-40, 50], scarf: 14 }),
  character_green_walk_d: draw({ face: 'side', feet: [2, 0, 0, -5], rise: 3, lean: 5, scarf: 24 }),
  character_green_jump: draw({
    face: 'side',
    feet: [-4, -2, 6, -9],
    rise: 5,
    lean: -6,
    arms: [130, -130],
    scarf: -28,
  }),
  character_green_fall: draw({
    face: 'side',
    feet: [-5, -4, 6, -2],
    rise: 5,
    lean: 4,
    arms: [100, -100],
    scarf: 48,
  }),
  character_green_hit: draw({ face: 'hurt', feet: [-7, -2, 8, -3], rise: 4, lean: -14, arms: [95, -95] }),
  character_green_cheer: draw({ face: 'happy', feet: [-2, 0, 2, 0], rise: 2, arms: [135, -135], scarf: -10 }),
};

/**
 * A name in this list must match a pose above, or enlarged() fails on undefined while the module
 * loads.
 */
export const hero: Record<string, Picture> = {
  ...poses,
  ...Object.fromEntries(
    ['front', 'hit', 'cheer'].map((pose) => [
      `character_green_${pose}_large`,
      enlarged(poses[`character_green_${pose}`]!, 3),
    ]),
  ),
};
