/** The types that users choose from, in the order in which they are offered. */
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { outlineIcon } from '@ui/icons/outlineIcon';
import {
  Box,
  Braces,
  Clapperboard,
  File,
  Hash,
  Layers,
  SlidersHorizontal,
  Sparkles,
  ToggleLeft,
  Type,
  Zap,
} from 'lucide-react';
import type { Icon } from './fields';

/**
 * Made once, when the module loads. Wrapping an icon during a render would give React a new
 * component type each time, and it would mount the icon anew. The selectors also fall back on the
 * object and behavior icons when a type brings no image.
 */
export const typeIcons = {
  number: outlineIcon(Hash),
  text: outlineIcon(Type),
  boolean: outlineIcon(ToggleLeft),
  object: outlineIcon(Box),
  behavior: outlineIcon(Zap),
  variable: outlineIcon(Braces),
  scene: outlineIcon(Clapperboard),
  layer: outlineIcon(Layers),
  effect: outlineIcon(Sparkles),
  effectProperty: outlineIcon(SlidersHorizontal),
  resource: outlineIcon(File),
};
/**
 * Short names for the tables below. Words such as `number` and `boolean` are allowed as names of
 * constants, because TypeScript keeps types and values apart.
 */
const { number, text, boolean, object, behavior, variable, scene, layer, effect, effectProperty, resource } =
  typeIcons;

/**
 * One entry of a type list. The two lists below restrict their entries in different ways, so the
 * form of the restriction is a parameter: a single word for values, a list of kinds for
 * properties.
 */
interface TypeChoice<Restriction> {
  /**
   * Identifies the type in data and is compared as text, so it must match exactly, capitals
   * included: 'Number' is a property type, while a value of that kind is called 'expression'.
   */
  value: string;
  /**
   * A descriptor and not a finished text, because the lists are built when the module loads.
   * `Select` translates it during rendering, so the label follows the language in use then.
   */
  label: MessageDescriptor;
  /**
   * Can be missing, as it is for the deprecated keyboard and mouse types. Code that shows an icon
   * has to cope with that.
   */
  icon?: Icon;
  /**
   * When missing, the type has no restriction, so test for that before comparing. The lists
   * themselves filter nothing: whoever offers the types has to apply this.
   */
  only?: Restriction;
}

/** Stands for the resources of every kind. */
export const resourceValueType = 'jsonResource';

/** "parameter": no expression can return it. "current": can't be chosen, only kept. */
export const valueTypes: readonly TypeChoice<'parameter' | 'current'>[] = [
  { value: 'objectList', label: msg('Objects'), icon: object, only: 'parameter' },
  { value: 'behavior', label: msg('Behavior (for the previous object)'), icon: behavior, only: 'parameter' },
  { value: 'expression', label: msg('Number'), icon: number },
  { value: 'string', label: msg('String (text)'), icon: text },
  { value: 'stringWithSelector', label: msg('String from a list of options (text)'), icon: text },
  { value: 'numberWithChoices', label: msg('Number from a list of options (number)'), icon: number },
  { value: 'easing', label: msg('Easing, for tweens (text)'), icon: text },
  { value: 'keyboardKey', label: msg('Keyboard Key (text)'), icon: text },
  { value: 'mouseButton', label: msg('Mouse button (text)'), icon: text },
  { value: 'key', label: msg('Keyboard Key (deprecated)'), only: 'current' },
  { value: 'mouse', label: msg('Mouse button (deprecated)'), only: 'current' },
  { value: 'color', label: msg('Color (text)'), icon: text },
  { value: 'layer', label: msg('Layer (text)'), icon: layer },
  { value: 'sceneName', label: msg('Scene name (text)'), icon: scene },
  { value: 'yesorno', label: msg('Yes or No (boolean)'), icon: boolean, only: 'parameter' },
  { value: 'trueorfalse', label: msg('True or False (boolean)'), icon: boolean, only: 'parameter' },
  { value: 'objectPointName', label: msg('Object point (text)'), icon: text },
  { value: 'objectAnimationName', label: msg('Object animation (text)'), icon: scene },
  { value: 'layerEffectName', label: msg('Layer effect (text)'), icon: effect },
  { value: 'layerEffectParameterName', label: msg('Layer effect property (text)'), icon: effectProperty },
  { value: 'objectEffectName', label: msg('Object effect (text)'), icon: effect },
  { value: 'objectEffectParameterName', label: msg('Object effect property (text)'), icon: effectProperty },
  { value: 'leaderboardId', label: msg('Leaderboard (text)'), icon: text },
  { value: 'identifier', label: msg('Identifier (text)'), icon: text },
  { value: 'variable', label: msg('Variable'), icon: variable, only: 'parameter' },
  {
    value: 'variableOrPropertyOrParameter',
    label: msg('Variable, property or parameter'),
    icon: variable,
    only: 'current',
  },
  { value: 'scenevar', label: msg('Scene variable (deprecated)'), icon: variable, only: 'parameter' },
  {
    value: 'objectListOrEmptyIfJustDeclared',
    label: msg('Created objects'),
    icon: object,
    only: 'parameter',
  },
  { value: resourceValueType, label: msg('Resource'), icon: resource, only: 'parameter' },
];

/**
 * The list that a property belongs to. Shared properties are a kind of their own here, just as
 * `getPropertyListTitle` gives them their own title.
 */
export type PropertyListKind = 'object' | 'behavior' | 'shared';

/**
 * `only` names the kinds of lists that offer the type. Layer, for instance, is offered for
 * behavior and shared properties but not for those of an object, while Number has no `only` and is
 * offered for all three. The values are the same words that `property.getType()` is matched
 * against for the row icons, so a renamed value must be changed there too. A new type without an
 * entry in that table gets the text icon in the tree, whatever icon it has here.
 */
export const propertyTypes: readonly TypeChoice<readonly PropertyListKind[]>[] = [
  { value: 'Number', label: msg('Number'), icon: number },
  { value: 'String', label: msg('String'), icon: text },
  { value: 'Boolean', label: msg('Boolean (checkbox)'), icon: boolean },
  { value: 'Choice', label: msg('String from a list of options (text)'), icon: text },
  { value: 'NumberWithChoices', label: msg('Number from a list of options (number)'), icon: number },
  { value: 'Color', label: msg('Color (text)'), icon: text },
  { value: 'LeaderboardId', label: msg('Leaderboard (text)'), icon: text, only: ['object'] },
  { value: 'ObjectAnimationName', label: msg('Object animation (text)'), icon: scene, only: ['behavior'] },
  { value: 'KeyboardKey', label: msg('Keyboard key (text)'), only: ['behavior'] },
  { value: 'MultilineString', label: msg('Multiline text'), icon: text },
  { value: 'Resource', label: msg('Resource'), icon: resource },
  { value: 'Layer', label: msg('Layer (text)'), icon: layer, only: ['behavior', 'shared'] },
  { value: 'Behavior', label: msg('Required behavior'), icon: behavior, only: ['behavior'] },
];
