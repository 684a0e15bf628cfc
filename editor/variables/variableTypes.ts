import type { VariableTypeName } from '@editor/project/variables';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { type IconProps, outlineIcon } from '@ui/icons/outlineIcon';
import { Blend, Braces, Brackets, Hash, ToggleLeft, Type } from 'lucide-react';
import type { ComponentType } from 'react';

/** The types that a variable can be given, as users choose among them. */
export const variableTypes: readonly { type: number; name: VariableTypeName; label: MessageDescriptor }[] = [
  { type: vn.Variable.String, name: 'string', label: msg('Text') },
  { type: vn.Variable.Number, name: 'number', label: msg('Number') },
  { type: vn.Variable.Boolean, name: 'boolean', label: msg('Boolean') },
  { type: vn.Variable.Array, name: 'array', label: msg('Array') },
  { type: vn.Variable.Structure, name: 'structure', label: msg('Structure') },
];

/** Of several variables that are shown as one. */
export const mixedTypesLabel = msg('Mixed types');

export const variableTypeIcons: Record<number, ComponentType<IconProps>> = {
  [vn.Variable.String]: outlineIcon(Type),
  [vn.Variable.Number]: outlineIcon(Hash),
  [vn.Variable.Boolean]: outlineIcon(ToggleLeft),
  [vn.Variable.Array]: outlineIcon(Brackets),
  [vn.Variable.Structure]: outlineIcon(Braces),
  [vn.Variable.MixedTypes]: outlineIcon(Blend),
};
