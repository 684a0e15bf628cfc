/*
 * Describes the types of variables for display, then derives from both descriptions a table that
 * gives the icon component for a type's number. The constants of `vn` are read while the module
 * loads, so that global must be set before the first import.
 */
import type { VariableTypeName } from '@editor/project/variables';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { type IconProps, outlineIcon } from '@ui/icons/outlineIcon';
import { Blend, Braces, Brackets, Hash, type LucideIcon, ToggleLeft, Type } from 'lucide-react';
import type { ComponentType } from 'react';

/**
 * Has no `name`: only the types that can be chosen add one, and mixed types can't be.
 */
interface VariableType {
  type: number;
  label: MessageDescriptor;
  icon: LucideIcon;
}

/** The types that a variable can be given, as users choose among them. */
export const variableTypes: readonly (VariableType & { name: VariableTypeName })[] = [
  { type: vn.Variable.String, name: 'string', label: msg('Text'), icon: Type },
  { type: vn.Variable.Number, name: 'number', label: msg('Number'), icon: Hash },
  { type: vn.Variable.Boolean, name: 'boolean', label: msg('Boolean'), icon: ToggleLeft },
  { type: vn.Variable.Array, name: 'array', label: msg('Array'), icon: Brackets },
  { type: vn.Variable.Structure, name: 'structure', label: msg('Structure'), icon: Braces },
];

/** The type of several variables that are shown as one. */
export const mixedTypes: VariableType = {
  type: vn.Variable.MixedTypes,
  label: msg('Mixed types'),
  icon: Blend,
};

/**
 * The mixed type is included, so rows that stand for several variables find their icon in the same
 * way.
 */
export const variableTypeIcons: Record<number, ComponentType<IconProps>> = Object.fromEntries(
  [...variableTypes, mixedTypes].map(({ type, icon }) => [type, outlineIcon(icon)]),
);
