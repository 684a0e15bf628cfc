import { type Easing, getEasingFunction, makeCubicBezierEasing } from '@core/tables/easings';
import type { NamedEasingData } from '@core/tables/savedFormat';

/** By the name that it has in the project, a built-in name or the text of a curve. */
export function findEasing(name: string, named: readonly NamedEasingData[] = []): Easing {
  const own = named.find((easing) => easing.name === name);
  if (own) return makeCubicBezierEasing([own.x1, own.y1, own.x2, own.y2]);
  // Events keep the name of an easing that was deleted.
  return getEasingFunction(name) ?? ((time) => time);
}
