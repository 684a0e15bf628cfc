import type { InitialInstance, vnObject } from '@core/library';

export type Edge = 'left' | 'top' | 'right' | 'bottom';
export interface Span {
  min: number;
  max: number;
}

/** One of the edge anchors of `CustomObjectConfiguration`: the instance's own value comes before its object's. */
export function getEdgeAnchor(object: vnObject | undefined, instance: InitialInstance, edge: Edge): number {
  const { NoAnchor, getEdgeAnchorFromString } = vn.CustomObjectConfiguration;
  if (!object?.hasBehaviorNamed('Anchor')) return NoAnchor;
  const name = `${edge}EdgeAnchor`;
  const overriding = instance.overridings.find((behavior) => behavior.name === 'Anchor');
  const behavior = overriding?.hasPropertyValue(name) ? overriding : object.getBehavior('Anchor');
  const properties = behavior.getProperties();
  return properties.has(name) ? getEdgeAnchorFromString(properties.get(name).getValue()) : NoAnchor;
}

function moveEdge(anchor: number, edge: number, area: Span, scale: number): number {
  const { MinEdge, MaxEdge, Proportional, Center } = vn.CustomObjectConfiguration;
  if (anchor === Proportional) return edge * scale;
  const reference = { [MinEdge]: area.min, [MaxEdge]: area.max, [Center]: (area.min + area.max) / 2 }[anchor];
  return edge + (reference ?? 0) * (scale - 1);
}

/** Where a child lies on one axis when its parent's area is scaled. With one edge anchored it keeps its size. */
export function layOutSpan(
  child: Span,
  [minAnchor, maxAnchor]: [number, number],
  area: Span,
  scale: number,
): Span {
  const { NoAnchor } = vn.CustomObjectConfiguration;
  const min = moveEdge(minAnchor, child.min, area, scale);
  const max = moveEdge(maxAnchor, child.max, area, scale);
  const size = child.max - child.min;
  if (maxAnchor === NoAnchor) return { min, max: min + size };
  return { min: minAnchor === NoAnchor ? max - size : min, max };
}
