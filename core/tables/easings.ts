/** Easing curves: from 0 at time 0 to 1 at time 1. */
export type Easing = (time: number) => number;

/**
 * Derives the ease-out and ease-in-out curves from an ease-in one. The most common ones are written out: games call them
 * thousands of times in each frame.
 */
const family = (
  name: string,
  easeIn: Easing,
  easeOut: Easing = (time) => 1 - easeIn(1 - time),
): [string, Easing][] => [
  [`easeIn${name}`, easeIn],
  [`easeOut${name}`, easeOut],
  [`easeInOut${name}`, (time) => (time < 0.5 ? easeIn(2 * time) / 2 : 1 - easeIn(2 - 2 * time) / 2)],
];

const overshoot = 1.70158;
const bounceOut: Easing = (time) => {
  // Four parabolas of the same width to height ratio, each bounce a quarter as high as the one before.
  const landing = [1, 2, 2.5, 2.75].findIndex((end) => time * 2.75 < end || end === 2.75);
  const middle = [0, 1.5, 2.25, 2.625][landing]! / 2.75;
  const height = [0, 0.75, 0.9375, 0.984375][landing]!;
  return 7.5625 * (time - middle) ** 2 + height;
};

const builtInEasings = new Map<string, Easing>([
  ['linear', (time) => time],
  ...family(
    'Quad',
    (time) => time ** 2,
    (time) => 1 - (1 - time) ** 2,
  ),
  ...family(
    'Cubic',
    (time) => time ** 3,
    (time) => 1 - (1 - time) ** 3,
  ),
  ...family('Quart', (time) => time ** 4),
  ...family('Quint', (time) => time ** 5),
  ...family(
    'Sine',
    (time) => 1 - Math.cos((time * Math.PI) / 2),
    (time) => Math.sin((time * Math.PI) / 2),
  ),
  ...family('Expo', (time) => (time === 0 ? 0 : 2 ** (10 * time - 10))),
  ...family('Circ', (time) => 1 - Math.sqrt(1 - Math.min(1, time) ** 2)),
  ...family('Back', (time) => time ** 2 * ((overshoot + 1) * time - overshoot)),
  ...family('Elastic', (time) =>
    time === 0 || time === 1
      ? time
      : -(2 ** (10 * time - 10)) * Math.sin(((time * 10 - 10.75) * 2 * Math.PI) / 3),
  ),
  ...family('Bounce', (time) => 1 - bounceOut(1 - time)),
]);

/** The names that a parameter offers when it lists none of its own. */
export const defaultEasingNames: readonly string[] = [...builtInEasings.keys()];
export const isBuiltInEasingName = (name: string): boolean => builtInEasings.has(name);
export const isEasingNamesList = (choices: readonly string[]): boolean =>
  choices.length > 0 && choices.every(isBuiltInEasingName);
/** Selectors that list easings are shown and filled in like easings. */
export const isEasingType = ({ type, extraInfo }: { type: string; extraInfo: string }): boolean =>
  type === 'easing' || (type === 'stringWithSelector' && listsEasings(extraInfo));
function listsEasings(choices: string): boolean {
  try {
    const names: unknown = JSON.parse(choices);
    return Array.isArray(names) && isEasingNamesList(names);
  } catch {
    return false;
  }
}

export const getBuiltInEasing = (name: string): Easing | undefined => builtInEasings.get(name);

/** Takes a built-in name, or the text of a curve. */
export function getEasingFunction(name: string): Easing | undefined {
  const points = parseCubicBezier(name);
  return points ? makeCubicBezierEasing(points) : getBuiltInEasing(name);
}

/** The two control points of a curve from (0, 0) to (1, 1); x is time, and is between 0 and 1. */
export type CubicBezierPoints = readonly [x1: number, y1: number, x2: number, y2: number];

export const roundEasingCoordinate = (coordinate: number): number => Math.round(coordinate * 1000) / 1000;

export const formatCubicBezier = (points: CubicBezierPoints): string =>
  `cubic-bezier(${points.map(roundEasingCoordinate).join(', ')})`;

export function parseCubicBezier(text: string): CubicBezierPoints | undefined {
  const inside = /^\s*cubic-bezier\(([^()]*)\)\s*$/.exec(text)?.[1];
  const points = inside?.split(',').map((part) => (part.trim() === '' ? Number.NaN : Number(part)));
  if (points?.length !== 4 || !points.every(Number.isFinite)) return undefined;
  const [x1, y1, x2, y2] = points as [number, number, number, number];
  const isTime = (x: number) => x >= 0 && x <= 1;
  return isTime(x1) && isTime(x2) ? [x1, y1, x2, y2] : undefined;
}

export function makeCubicBezierEasing([x1, y1, x2, y2]: CubicBezierPoints): Easing {
  const along = (a: number, b: number, t: number) =>
    3 * (1 - t) ** 2 * t * a + 3 * (1 - t) * t ** 2 * b + t ** 3;
  return (time) => {
    if (time <= 0 || time >= 1) return time <= 0 ? 0 : 1;
    // Time is monotonic along the curve, so bisection finds the requested time.
    let [low, high] = [0, 1];
    for (let step = 0; step < 30; step++) {
      const middle = (low + high) / 2;
      if (along(x1, x2, middle) < time) low = middle;
      else high = middle;
    }
    return along(y1, y2, (low + high) / 2);
  };
}

/** The lowest and highest values that an easing takes: some go beyond 0 and 1. */
export function getEasingRange(easing: Easing, steps: number): { min: number; max: number } {
  const values = Array.from({ length: steps + 1 }, (_, step) => easing(step / steps));
  return { min: Math.min(...values), max: Math.max(...values) };
}
