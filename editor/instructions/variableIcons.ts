import { variableTypeIcons } from '@editor/variables/variableTypes';
import { VariableIcon } from '@ui/icons/icons';
import { type IconProps, outlineIcon } from '@ui/icons/outlineIcon';
import {
  Box,
  Clapperboard,
  Globe,
  type LucideIcon,
  MapPin,
  Parentheses,
  SlidersHorizontal,
  Variable,
} from 'lucide-react';
import type { ComponentType } from 'react';

const sourceDrawings: Record<number, LucideIcon> = {
  [vn.VariablesContainer.Global]: Globe,
  [vn.VariablesContainer.ExtensionGlobal]: Globe,
  [vn.VariablesContainer.Scene]: Clapperboard,
  [vn.VariablesContainer.ExtensionScene]: Clapperboard,
  [vn.VariablesContainer.Object]: Box,
  [vn.VariablesContainer.Local]: MapPin,
  [vn.VariablesContainer.Parameters]: Parentheses,
  [vn.VariablesContainer.Properties]: SlidersHorizontal,
};
const sourceIcons = new Map(Object.values(sourceDrawings).map((drawing) => [drawing, outlineIcon(drawing)]));

/** Unstyled, and so much cheaper than the icon: for sentences, which are rendered while the sheet scrolls. */
export const getVariablesContainerSourceDrawing = (source: number): LucideIcon =>
  sourceDrawings[source] ?? Variable;

export const getVariablesContainerSourceIcon = (source: number): ComponentType<IconProps> =>
  sourceIcons.get(getVariablesContainerSourceDrawing(source)) ?? VariableIcon;

export const getVariableTypeIcon = (type: number): ComponentType<IconProps> =>
  variableTypeIcons[type] ?? VariableIcon;
