/*
 * Draws a row of toggle buttons for each axis, where one button stands for a pair of edge anchors.
 * The row finds the active button from the current values of both edges, and a click writes both
 * back through the callbacks of the host. The two exported fields differ by their mapping, icons
 * and labels.
 */
import { t } from '@foundation/i18n';
import { CompactToggleButtons } from '@ui/compactFields/CompactToggleButtons';
import {
  AlignCenterHorizontal,
  AlignCenterVertical,
  AlignEndHorizontal,
  AlignEndVertical,
  AlignStartHorizontal,
  AlignStartVertical,
  Ban,
  type LucideIcon,
  MoveHorizontal,
  MoveVertical,
  UnfoldHorizontal,
  UnfoldVertical,
} from 'lucide-react';
import {
  type AnchorMapping,
  type BasicAnchor,
  basicAnchors,
  getBasicAnchor,
  horizontalAnchorMapping,
  verticalAnchorMapping,
} from './basicAnchors';

export interface AnchorFieldProps {
  getPropertyValue(name: string): string;
  onUpdateProperty(name: string, value: string): void;
}

interface AnchorToggleButtonsProps extends AnchorFieldProps {
  id: string;
  mapping: AnchorMapping;
  /**
   * Being a Record, it must have a look for each basic anchor, or it doesn't compile.
   */
  looks: Record<BasicAnchor, [icon: LucideIcon, tooltip: string]>;
}

function AnchorToggleButtons({
  id,
  mapping,
  looks,
  getPropertyValue,
  onUpdateProperty,
}: AnchorToggleButtonsProps) {
  // This can be "Advanced", which has no button: then none is active.
  const current = getBasicAnchor(mapping, getPropertyValue);
  const buttons = basicAnchors.map((anchor) => {
    const [Icon, tooltip] = looks[anchor];
    return {
      id: anchor,
      tooltip,
      isActive: anchor === current,
      renderIcon: (className: string) => <Icon className={className} size={18} strokeWidth={1.75} />,
      onClick() {
        // Both edges are written, even if one already has its value. "FixedFill" on the horizontal
        // axis sets leftEdgeAnchor to "WindowLeft" and rightEdgeAnchor to "WindowRight". The host
        // therefore gets two updates for one click.
        for (const edge of [0, 1] as const)
          onUpdateProperty(mapping.properties[edge], mapping.values[anchor][edge]);
      },
    };
  });
  return <CompactToggleButtons id={id} buttons={buttons} expand />;
}

/**
 * The align icons are named after their guide line, which is vertical when things are aligned to
 * the left or right. The vertical field uses the "Horizontal" ones for the same reason.
 */
export const HorizontalAnchorField = (props: AnchorFieldProps) => (
  <AnchorToggleButtons
    {...props}
    id="horizontal-anchor"
    mapping={horizontalAnchorMapping}
    looks={{
      None: [Ban, t('None')],
      MinEdge: [AlignStartVertical, t('Left')],
      Center: [AlignCenterVertical, t('Center')],
      MaxEdge: [AlignEndVertical, t('Right')],
      FixedFill: [MoveHorizontal, t('Fill')],
      ProportionalFill: [UnfoldHorizontal, t('Fill proportionally')],
    }}
  />
);

export const VerticalAnchorField = (props: AnchorFieldProps) => (
  <AnchorToggleButtons
    {...props}
    id="vertical-anchor"
    mapping={verticalAnchorMapping}
    looks={{
      None: [Ban, t('None')],
      MinEdge: [AlignStartHorizontal, t('Top')],
      Center: [AlignCenterHorizontal, t('Center')],
      MaxEdge: [AlignEndHorizontal, t('Bottom')],
      FixedFill: [MoveVertical, t('Fill')],
      ProportionalFill: [UnfoldVertical, t('Fill proportionally')],
    }}
  />
);
