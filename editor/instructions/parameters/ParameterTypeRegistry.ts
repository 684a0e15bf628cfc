/** Says, for each parameter type, which field edits it and how its value is drawn in a sentence. */
import type { ParameterMetadata } from '@core/library';
import { familyOf } from '@core/tables/valueTypes';
import { highlightSearchMatches } from '@foundation/text/textRanges';
import type { ComponentType, ReactNode } from 'react';
import type { InlineParameterRenderingProps, ShownParameter } from './InlineParameterRenderingProps';
import { EasingField, renderInlineEasing } from './internal/easing/EasingField';
import {
  ForceMultiplierField,
  getForceMultiplierText,
  getTrueFalseText,
  getYesNoText,
  TrueFalseField,
  YesNoField,
} from './internal/fields/buttonFields';
import {
  KeyField,
  MouseButtonField,
  MouseField,
  renderInlineKey,
  renderInlineKeyboardKey,
  renderInlineMouse,
  renderInlineMouseButton,
} from './internal/fields/inputFields';
import { LeaderboardIdField, renderInlineLeaderboardIdField } from './internal/fields/LeaderboardIdField';
import {
  ExternalLayoutNameField,
  LayerEffectNameField,
  LayerEffectParameterNameField,
  LayerField,
  NumberWithChoicesField,
  ObjectAnimationNameField,
  ObjectEffectNameField,
  ObjectEffectParameterNameField,
  ObjectSkinNameField,
  SceneNameField,
  StringWithSelectorField,
} from './internal/fields/nameFields';
import { BehaviorField, ObjectField } from './internal/fields/objectFields';
import {
  getOperatorText,
  getRelationalOperatorText,
  OperatorField,
  RelationalOperatorField,
  renderInlineOperatorPrompt,
} from './internal/fields/operatorFields';
import { ResourceField } from './internal/fields/ResourceField';
import {
  ColorExpressionField,
  DefaultParameterField,
  FunctionParameterNameField,
  IdentifierField,
  NumberField,
  ObjectPointNameField,
  StringField,
} from './internal/fields/textFields';
import {
  getLayerText,
  renderInlineColor,
  renderInlineDefault,
  renderInlineObject,
  renderInlineResource,
} from './internal/inline/renderInlineValue';
import { renderVariableParameterInline } from './internal/variables/renderVariableParameterInline';
import {
  AnyVariableField,
  GlobalVariableField,
  ObjectVariableField,
  SceneVariableField,
  VariableOrPropertyField,
  VariableOrPropertyOrParameterField,
} from './internal/variables/variableFields';
import type { ParameterFieldProps } from './ParameterFieldProps';
import { getParameterFieldType } from './parameterLookups';
import { getUserFriendlyTypeName } from './parameterTypeLabels';

type ParameterField = ComponentType<ParameterFieldProps>;

/** "object" stands for all object types, and "resource" for all resource types. */
export const parameterFieldsByType = {
  default: DefaultParameterField,
  // Generated code reads a file name as a text expression.
  file: StringField,
  number: NumberField,
  expression: NumberField,
  string: StringField,
  leaderboardId: LeaderboardIdField,
  color: ColorExpressionField,
  identifier: IdentifierField,
  functionParameterName: FunctionParameterNameField,
  stringWithSelector: StringWithSelectorField,
  numberWithChoices: NumberWithChoicesField,
  easing: EasingField,
  yesorno: YesNoField,
  trueorfalse: TrueFalseField,
  forceMultiplier: ForceMultiplierField,
  operator: OperatorField,
  relationalOperator: RelationalOperatorField,
  mouse: MouseField,
  mouseButton: MouseButtonField,
  key: KeyField,
  keyboardKey: KeyField,
  object: ObjectField,
  behavior: BehaviorField,
  resource: ResourceField,
  variable: AnyVariableField,
  variableOrProperty: VariableOrPropertyField,
  variableOrPropertyOrParameter: VariableOrPropertyOrParameterField,
  scenevar: SceneVariableField,
  globalvar: GlobalVariableField,
  objectvar: ObjectVariableField,
  layer: LayerField,
  sceneName: SceneNameField,
  externalLayoutName: ExternalLayoutNameField,
  layerEffectName: LayerEffectNameField,
  layerEffectParameterName: LayerEffectParameterNameField,
  objectEffectName: ObjectEffectNameField,
  objectEffectParameterName: ObjectEffectParameterNameField,
  objectPointName: ObjectPointNameField,
  objectAnimationName: ObjectAnimationNameField,
  objectSkinName: ObjectSkinNameField,
} satisfies Record<string, ParameterField>;

type FieldType = keyof typeof parameterFieldsByType;

/** The words for values that a sentence doesn't show as they are stored. Undefined for others. */
const shownTextsByType: Partial<Record<FieldType, (parameter: ShownParameter) => string | undefined>> = {
  yesorno: getYesNoText,
  trueorfalse: getTrueFalseText,
  forceMultiplier: getForceMultiplierText,
  operator: getOperatorText,
  relationalOperator: getRelationalOperatorText,
  layer: getLayerText,
};

const inlineParameterRenderersByType: Partial<
  Record<FieldType, (props: InlineParameterRenderingProps) => ReactNode>
> = {
  color: renderInlineColor,
  easing: renderInlineEasing,
  leaderboardId: renderInlineLeaderboardIdField,
  operator: renderInlineOperatorPrompt,
  relationalOperator: renderInlineOperatorPrompt,
  mouse: renderInlineMouse,
  mouseButton: renderInlineMouseButton,
  key: renderInlineKey,
  keyboardKey: renderInlineKeyboardKey,
  object: renderInlineObject,
  resource: renderInlineResource,
  variable: renderVariableParameterInline,
  variableOrProperty: renderVariableParameterInline,
  variableOrPropertyOrParameter: renderVariableParameterInline,
  scenevar: renderVariableParameterInline,
  globalvar: renderVariableParameterInline,
  objectvar: renderVariableParameterInline,
};

function getFieldType(type: string, parameterMetadata?: ParameterMetadata): FieldType {
  const family = familyOf(type);
  const key =
    family === 'object' || family === 'resource' ? family : getParameterFieldType(type, parameterMetadata);
  return Object.hasOwn(parameterFieldsByType, key) ? (key as FieldType) : 'default';
}

export const ParameterTypeRegistry = {
  getParameterComponent: (type: string, parameterMetadata?: ParameterMetadata): ParameterField =>
    parameterFieldsByType[getFieldType(type, parameterMetadata)],

  renderInlineParameter(props: InlineParameterRenderingProps): ReactNode {
    const type = getFieldType(props.parameterMetadata.getType(), props.parameterMetadata);
    const text = shownTextsByType[type]?.(props);
    if (text !== undefined)
      return highlightSearchMatches(text, props.highlightedSearchText ?? '', {
        matchCase: props.highlightedSearchMatchCase,
      });
    return (inlineParameterRenderersByType[type] ?? renderInlineDefault)(props);
  },

  /** For searches in sentences: cached, because thousands of instructions have the same few values. */
  getShownText(
    parameterMetadata: ParameterMetadata,
    useAssignmentOperators: boolean,
  ): ((value: string) => string) | undefined {
    const getText = shownTextsByType[getFieldType(parameterMetadata.getType())];
    if (!getText) return undefined;
    const texts = new Map<string, string>();
    return (value) => {
      const text = texts.get(value) ?? getText({ value, parameterMetadata, useAssignmentOperators }) ?? value;
      texts.set(value, text);
      return text;
    };
  },

  getUserFriendlyTypeName,
};
