/** The anchor behavior has an anchor for each edge. Most users only need one for each axis. */

export const basicAnchors = [
  'None',
  'MinEdge',
  'Center',
  'MaxEdge',
  'FixedFill',
  'ProportionalFill',
] as const;
export type BasicAnchor = (typeof basicAnchors)[number];

export interface AnchorMapping {
  properties: readonly [minEdge: string, maxEdge: string];
  values: Record<BasicAnchor, readonly [minEdge: string, maxEdge: string]>;
}

const makeValues = (min: string, max: string): AnchorMapping['values'] => ({
  None: ['None', 'None'],
  MinEdge: [min, min],
  Center: ['WindowCenter', 'WindowCenter'],
  MaxEdge: [max, max],
  FixedFill: [min, max],
  ProportionalFill: ['Proportional', 'Proportional'],
});

export const horizontalAnchorMapping: AnchorMapping = {
  properties: ['leftEdgeAnchor', 'rightEdgeAnchor'],
  values: makeValues('WindowLeft', 'WindowRight'),
};

export const verticalAnchorMapping: AnchorMapping = {
  properties: ['topEdgeAnchor', 'bottomEdgeAnchor'],
  values: makeValues('WindowTop', 'WindowBottom'),
};

/** "Advanced" for the combinations that no basic anchor stands for. */
export function getBasicAnchor(
  { properties, values }: AnchorMapping,
  getPropertyValue: (name: string) => string,
): BasicAnchor | 'Advanced' {
  let [min, max] = properties.map(getPropertyValue);
  // One edge that is fixed alone takes the other one along.
  if (max === 'None' && min !== 'Proportional') max = min;
  else if (min === 'None' && max !== 'Proportional') min = max;
  return basicAnchors.find((anchor) => values[anchor][0] === min && values[anchor][1] === max) ?? 'Advanced';
}
