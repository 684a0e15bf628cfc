/** The fields that name an element of the project, or one of the choices that the parameter declares. */

import type { EventsScope } from '@editor/project/scope/EventsScope';
import { getStringLiteralContent } from '@editor/project/stringLiterals';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { ExpressionField } from '../../../expressions/ExpressionField';
import type { ParameterFieldProps } from '../../ParameterFieldProps';
import {
  getObjectParameterValueFor,
  getParameterChoices,
  getPreviousParameterValue,
} from '../../parameterLookups';
import {
  getAnimationNames,
  getEffectNames,
  getEffectPropertyNames,
  getExternalLayoutNames,
  getLayerEffects,
  getLayerNames,
  getObjectEffects,
  getObjectsNamed,
  getSceneNames,
} from '../elementNames';
import { ExpressionSwitch } from './ExpressionSwitch';
import { getFieldId } from './fieldHelpers';
import { getDefaultOption, ParameterSelect, SelectOrExpression, toNameOptions } from './ParameterSelect';

const getScope = (field: ParameterFieldProps) => field.projectScopedContainersAccessor.getScope();

/** Such a function can run in any scene, on any object: their layers, effects and animations are unknown. */
const isInGenericFunction = (scope: EventsScope) =>
  !!scope.eventsFunctionsExtension && !scope.eventsBasedObject;

/**
 * Null when that parameter isn't a plain text, as its content can't be known before the game runs.
 * Distance 1 is the parameter just before this one.
 */
const getPreviousName = (field: ParameterFieldProps, distance = 1) =>
  getStringLiteralContent(getPreviousParameterValue(field, distance));

/** A layer that isn't named by a plain text counts as the base layer. */
const getEffectsOfLayerAt = (field: ParameterFieldProps, distance: number) =>
  getLayerEffects(getScope(field), getPreviousName(field, distance) ?? '');

/**
 * For a group this gives one container per member, and an unknown object gives none.
 */
const getEffectsOfObject = (field: ParameterFieldProps) =>
  getObjectEffects(field.projectScopedContainersAccessor, getObjectParameterValueFor(field));

/** For parts of a scene or object. */
const makePartNameField =
  (idSuffix: string, hint: MessageDescriptor, getNames: (field: ParameterFieldProps) => string[]) =>
  (props: ParameterFieldProps) => (
    <SelectOrExpression
      field={props}
      idSuffix={idSuffix}
      hint={hint}
      options={toNameOptions(getNames(props))}
      isExpressionOnly={isInGenericFunction(getScope(props))}
    />
  );

/**
 * Relies on the layer being the parameter directly before this one.
 */
export const LayerEffectNameField = makePartNameField(
  'layer-effect-name-field',
  msg('Choose an effect'),
  (field) => getEffectNames(getEffectsOfLayerAt(field, 1)),
);

/**
 * Relies on the order layer, effect, property: the layer is two parameters back and the effect one
 * back. If the effect is given by an expression its name is null, and the list of properties is
 * empty.
 */
export const LayerEffectParameterNameField = makePartNameField(
  'layer-effect-parameter-name-field',
  msg('Choose a parameter'),
  (field) => getEffectPropertyNames(getEffectsOfLayerAt(field, 2), getPreviousName(field)),
);

export const ObjectEffectNameField = makePartNameField(
  'object-effect-name-field',
  msg('Choose an effect'),
  (field) => getEffectNames(getEffectsOfObject(field)),
);

/**
 * The object is looked up by `getObjectParameterValueFor` instead of by distance, so just the
 * effect has to come directly before. For a group, the properties appear when all members have
 * that effect with the same type.
 */
export const ObjectEffectParameterNameField = makePartNameField(
  'layer-effect-parameter-name-field',
  msg('Choose a parameter'),
  (field) => getEffectPropertyNames(getEffectsOfObject(field), getPreviousName(field)),
);

/**
 * An empty list doesn't block the user: a saved name that isn't in it makes the field start as an
 * expression.
 */
export const ObjectAnimationNameField = makePartNameField(
  'animation-name-field',
  msg('Choose an animation'),
  (field) => getAnimationNames(field.projectScopedContainersAccessor, getObjectParameterValueFor(field)),
);

/** For items of the project. An extension is meant for any project, so it starts with an expression. */
const makeProjectItemField =
  (idSuffix: string, hint: MessageDescriptor, getNames: (scope: EventsScope) => string[]) =>
  (props: ParameterFieldProps) => (
    <SelectOrExpression
      field={props}
      idSuffix={idSuffix}
      hint={hint}
      options={toNameOptions(getNames(getScope(props)))}
      startsAsExpression={getScope(props).eventsFunctionsExtension ? true : undefined}
    />
  );

/**
 * Outside an extension the start mode is left undefined, so that the select opens for an empty
 * value or an existing scene, and the expression field for anything else.
 */
export const SceneNameField = makeProjectItemField('scene-field', msg('Choose a scene'), getSceneNames);

export const ExternalLayoutNameField = makeProjectItemField(
  'external-layout-field',
  msg('Choose an external layout'),
  getExternalLayoutNames,
);

/**
 * Built from the switch directly instead of `SelectOrExpression`, because the two modes need
 * different values for the base layer.
 */
export function LayerField(props: ParameterFieldProps) {
  const scope = getScope(props);
  // Keeps the value as it was typed. With the normalised one, a typed pair of quotes would vanish
  // from the expression field.
  const expressionField = { ...props, expressionType: 'string', id: getFieldId(props, 'layer-field') };
  if (isInGenericFunction(scope)) return <ExpressionField {...expressionField} />;

  // The base layer is stored as nothing, and can be typed as an empty text.
  const value = props.value === '""' ? '' : props.value;
  // Reversed to list the front layer first. The option for the base layer would have a blank label
  // and store a quoted empty text, so it is replaced by one with a translated label and an empty
  // value.
  const options = toNameOptions(getLayerNames(scope).reverse()).map((option) =>
    option.label === '' ? { value: '', label: msg('Base layer') } : option,
  );
  // Emptiness is tested apart from the options, so that an empty value opens the select even in a
  // scope that has no layers.
  const isKnown = value === '' || options.some((option) => option.value === value);
  return (
    <ExpressionSwitch field={expressionField} startsAsExpression={!isKnown}>
      <ParameterSelect
        field={{ ...props, value }}
        idSuffix="layer-field"
        hint={msg('Choose a layer')}
        options={options}
      />
    </ExpressionSwitch>
  );
}

function useSkinNames(field: ParameterFieldProps): string[] {
  const { project } = getScope(field);
  // For a group, the skins come from its first member. An unknown name leaves `object` undefined,
  // and the resource name then ends up empty.
  const [object] = getObjectsNamed(field.projectScopedContainersAccessor, getObjectParameterValueFor(field));
  // The type is checked before the configuration is read as a Spine one, which would make no sense
  // for other objects.
  const resourceName =
    object?.getType() === 'SpineObject::SpineObject'
      ? vn.asSpineConfiguration(object.getConfiguration()).getSpineResourceName()
      : '';
  const { value = [] } = useLoaded(async () => {
    // Leaves before the import below, so that an object without a Spine resource doesn't load the
    // rendering code.
    if (!resourceName) return null;
    // It brings the drawing libraries with it.
    const { CanvasResourcesLoader } = await import('@editor/rendering/CanvasResourcesLoader');
    const { skeletonData } = await CanvasResourcesLoader.getSpineData(project, resourceName);
    // Without skeleton data there are simply no names to offer, and the expression mode remains
    // available.
    return skeletonData?.skins.map(({ name }) => name) ?? [];
  }, [project, resourceName]);
  return value;
}

/**
 * The default start mode would compare the value with a list that is still empty. As the switch
 * reads its start mode on mount only, a saved skin such as "red" would then stay in expression
 * mode after the names have arrived.
 */
export function ObjectSkinNameField(props: ParameterFieldProps) {
  const names = useSkinNames(props);
  return (
    <SelectOrExpression
      field={props}
      idSuffix="skin-name-field"
      hint={msg('Choose a skin')}
      options={toNameOptions(names)}
      // The skins are still loading: any plain text may be one of them.
      startsAsExpression={props.value !== '' && getStringLiteralContent(props.value) === null}
    />
  );
}

/**
 * While the select is shown, an empty value is replaced at once by the declared default if that is
 * among the options, and otherwise by the first option. The options are quoted, so the declared
 * default must be quoted as well to match. Without choices nothing is written.
 */
export function StringWithSelectorField(props: ParameterFieldProps) {
  const options = toNameOptions(getParameterChoices(props.parameterMetadata));
  return (
    <SelectOrExpression
      field={props}
      idSuffix="string-with-selector"
      hint={msg('Choose a value')}
      options={options}
      defaultValue={getDefaultOption(props, options)}
    />
  );
}

export function NumberWithChoicesField(props: ParameterFieldProps) {
  // No quotes here, because the values are number expressions. With the choices 0, 90 and 180 and
  // a declared default of 90, an empty field gets 90; with a declared default of 45 it gets 0.
  const options = getParameterChoices(props.parameterMetadata).map((value) => ({ value, label: value }));
  return (
    <SelectOrExpression
      field={props}
      idSuffix="number-with-choice"
      expressionType="number"
      hint={msg('Choose a value')}
      options={options}
      defaultValue={getDefaultOption(props, options)}
    />
  );
}
