import { variableTypeIcons } from '@editor/variables/variableTypes';
import { type IconProps, outlineIcon } from '@ui/icons/outlineIcon';
import { Box, Clapperboard, Globe, MapPin, Parentheses, SlidersHorizontal, Variable } from 'lucide-react';
import type { ComponentType } from 'react';

const VariableIcon = outlineIcon(Variable);
const GlobalVariableIcon = outlineIcon(Globe);
const SceneVariableIcon = outlineIcon(Clapperboard);

const sourceIcons: Record<number, ComponentType<IconProps>> = {
  [vn.VariablesContainer.Global]: GlobalVariableIcon,
  [vn.VariablesContainer.ExtensionGlobal]: GlobalVariableIcon,
  [vn.VariablesContainer.Scene]: SceneVariableIcon,
  [vn.VariablesContainer.ExtensionScene]: SceneVariableIcon,
  [vn.VariablesContainer.Object]: outlineIcon(Box),
  [vn.VariablesContainer.Local]: outlineIcon(MapPin),
  [vn.VariablesContainer.Parameters]: outlineIcon(Parentheses),
  [vn.VariablesContainer.Properties]: outlineIcon(SlidersHorizontal),
};

export const getVariablesContainerSourceIcon = (source: number): ComponentType<IconProps> =>
  sourceIcons[source] ?? VariableIcon;

export const getVariableTypeIcon = (type: number): ComponentType<IconProps> =>
  variableTypeIcons[type] ?? VariableIcon;
