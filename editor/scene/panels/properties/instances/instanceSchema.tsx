/*
 * Describes the fields shown for selected instances, as a schema whose getters and setters work on
 * one instance at a time. buildInstanceSchema puts the rows in order, and a reference instance
 * with its object's metadata decides which of them exist: depth, opacity, flipping and the
 * properties of the object's type. Sizes need the editor's measurer, because an instance without a
 * custom size takes that of its content. Small builders at the top make the rows and number fields
 * that the rest is composed of.
 */
import type { InitialInstance, ObjectMetadata } from '@core/library';
import { getLayerChoices } from '@editor/project/layerChoices';
import type {
  FieldContainer,
  NumberField,
  PropertiesEditorField,
  Schema,
} from '@editor/properties/schema/PropertiesEditorField';
import { propertiesMapToSchema } from '@editor/properties/schema/propertiesMapToSchema';
import { t } from '@foundation/i18n';
import { clamp, roundToDecimals } from '@foundation/numbers';
import {
  LayerIcon,
  LockedIcon,
  ResetIcon,
  SealedIcon,
  VisibilityIcon,
  VisibilityOffIcon,
} from '@ui/icons/icons';
import type { IconProps } from '@ui/icons/outlineIcon';
import type { ComponentType } from 'react';
import type { SceneEditor } from '../../../model/SceneEditor';
import { editObjectInPropertiesPanel } from '../../../operations/selection';
import * as icons from '../icons';
import {
  type Dimension,
  getInstanceSize,
  resetInstanceSizeDimension,
  type Size,
  setInstanceSizeDimension,
} from './instanceSize';

type Entry = PropertiesEditorField<InitialInstance>;

/**
 * Returns a function, since a field calls its left icon with a class name. smallIcon returns a
 * finished element instead, as the toggles expect.
 */
const icon = (Icon: ComponentType<IconProps>) => (className: string) => <Icon className={className} />;
const smallIcon = (Icon: ComponentType<IconProps>) => <Icon style={{ fontSize: 16 }} />;
const letter = (text: string) => (className: string) => (
  <svg className={className} viewBox="0 0 16 16" width="1em" height="1em" aria-hidden="true">
    <text x="8" y="12" textAnchor="middle" fontSize="11" fontWeight="600" fill="currentColor">
      {text}
    </text>
  </svg>
);

const row = (name: string, children: Entry[]): FieldContainer<InitialInstance> => ({
  name,
  type: 'row',
  preventWrap: true,
  children,
});

/**
 * The property's name is turned into both accessors: "ZOrder" reads through getZOrder and writes
 * through setZOrder. The union type keeps out names that have no such pair.
 */
const number = (
  name: string,
  label: string,
  renderLeftIcon: NumberField<InitialInstance>['renderLeftIcon'],
  property: 'X' | 'Y' | 'Z' | 'ZOrder' | 'RotationX' | 'RotationY' | 'Angle',
): Entry => ({
  name,
  valueType: 'number',
  getLabel: () => label,
  renderLeftIcon,
  getValue: (instance) => instance[`get${property}`](),
  setValue: (instance, value) => instance[`set${property}`](value),
});

/**
 * Sealed is tested first because a sealed instance is also locked, and would otherwise be reported
 * as merely locked.
 */
const getLockState = (instance: InitialInstance) =>
  instance.isSealed() ? 'sealed' : instance.isLocked() ? 'locked' : 'free';

const makeTitleRow = (): Entry =>
  row('Title', [
    {
      name: 'Instance',
      nonFieldType: 'title',
      title: t('Instance'),
      getValue: (instance) => instance.getObjectName(),
      defaultValue: t('Different objects'),
    },
    {
      name: 'Hide instance',
      valueType: 'enumIcon',
      getLabel: (instance) =>
        instance.isHidden() ? t('Hidden when the scene starts') : t('Visible when the scene starts'),
      getValue: (instance) => (instance.isHidden() ? 'hidden' : 'visible'),
      setValue: (instance, value) => instance.setHidden(value === 'hidden'),
      getNextValue: (value) => (value === 'hidden' ? 'visible' : 'hidden'),
      isHighlighted: (value) => value === 'hidden',
      renderIcon: (value) => smallIcon(value === 'hidden' ? VisibilityOffIcon : VisibilityIcon),
    },
    {
      name: 'Lock instance',
      valueType: 'enumIcon',
      // These labels tell what a click will do, not the present state: a free instance offers to
      // lock its position, and a sealed one offers to be freed. They must follow the order in
      // getNextValue.
      getLabel: (instance) =>
        ({
          sealed: t('Free instance'),
          locked: t('Prevent selection in the editor'),
          free: t('Lock position/angle in the editor'),
        })[getLockState(instance)],
      getValue: getLockState,
      // Both flags are written each time: "free" clears both, "locked" sets just the second, and
      // "sealed" sets the two. No flag of the former state is left behind.
      setValue(instance, value) {
        instance.setSealed(value === 'sealed');
        instance.setLocked(value !== 'free');
      },
      // Clicks go round in a circle: free, locked, sealed, then free again.
      getNextValue: (value) => (value === 'free' ? 'locked' : value === 'locked' ? 'sealed' : 'free'),
      isHighlighted: (value) => value !== 'free',
      renderIcon: (value) =>
        smallIcon(value === 'free' ? icons.FreeIcon : value === 'locked' ? LockedIcon : SealedIcon),
    },
  ]);

function makeSizeRow({ measurer }: SceneEditor, is3D: boolean): Entry {
  // The order of this tuple is that of the dimension numbers below: 0 for width, 1 for height, 2
  // for depth. It is measured anew for each instance, as selected instances may have different
  // content.
  const getDefaultSize = (instance: InitialInstance): Size => {
    const { shape } = measurer.getInstanceAABB(instance);
    return [shape.defaultWidth, shape.defaultHeight, shape.defaultDepth];
  };
  const length = (name: string, label: string, dimension: Dimension): Entry => ({
    name,
    valueType: 'number',
    getLabel: () => label,
    renderLeftIcon: letter(label.charAt(0)),
    // Rounding affects what is displayed: a width of 33.3333 reads as 33.33, and the instance
    // keeps its exact value until the field is edited.
    getValue: (instance) =>
      roundToDecimals(getInstanceSize(instance, getDefaultSize(instance))[dimension], 2),
    setValue: (instance, value) =>
      setInstanceSizeDimension(instance, getDefaultSize(instance), dimension, value),
    // The test covers the instance as a whole, so the reset icon appears on each of its size
    // fields as soon as one size is custom. A click then resets the dimension of the field it
    // belongs to.
    getEndAdornmentIcon: (instance) =>
      instance.hasCustomSize() || instance.hasCustomDepth() ? icon(ResetIcon) : null,
    onClickEndAdornment: (instance) =>
      resetInstanceSizeDimension(instance, getDefaultSize(instance), dimension),
  });
  return row('Size', [
    {
      name: 'Custom size',
      type: 'column',
      children: [
        length('Width', t('Width'), 0),
        length('Height', t('Height'), 1),
        ...(is3D ? [length('Depth', t('Depth'), 2)] : []),
      ],
    },
    {
      name: 'Keep ratio column',
      nonFieldType: 'verticalCenterWithBar',
      child: {
        name: 'Keep ratio',
        valueType: 'enumIcon',
        getLabel: () => t('Keep ratio'),
        getValue: (instance) => instance.shouldKeepRatio(),
        // The value type of these toggles isn't limited to booleans, so it is converted before it
        // reaches the instance.
        setValue: (instance, value) => instance.setShouldKeepRatio(!!value),
        getNextValue: (value) => !value,
        isHighlighted: (value) => !!value,
        renderIcon: (value) => smallIcon(value ? icons.LinkedIcon : icons.UnlinkedIcon),
      },
    },
  ]);
}

const opacityField: Entry = {
  name: 'Opacity',
  valueType: 'number',
  getLabel: () => t('Opacity'),
  renderLeftIcon: icon(icons.OpacityIcon),
  // Opacity is stored from 0 to 255 and shown as a percentage: 128 is about 50.2 and reads as 50.
  getValue: (instance) => Math.round((instance.getOpacity() / 255) * 100),
  // 50 becomes 127.5, is stored as 128 and reads as 50 again. Whole percentages survive the round
  // trip because the stored scale is finer. 150 would give 383 and is held at 255.
  setValue: (instance, value) => instance.setOpacity(clamp(Math.round((value / 100) * 255), 0, 255)),
  // An empty text stays empty, so a field without a value to show doesn't display a lone percent
  // sign.
  getDisplayedValueFromValue: (text) => text && `${text}%`,
  getValueFromDisplayedValue: (text) => text.replace('%', ''),
};

/**
 * An object that can't be flipped gives an empty list, which leaves the row these buttons go into
 * without children. The Z button also needs the object to be a 3D one.
 */
function makeFlipButtons(metadata: ObjectMetadata): Entry[] {
  if (!metadata.hasDefaultBehavior('FlippableCapability::FlippableBehavior')) return [];
  const button = (name: string, tooltip: string, axis: 'X' | 'Y' | 'Z') => ({
    name,
    tooltip,
    renderIcon: icon({ X: icons.FlipXIcon, Y: icons.FlipYIcon, Z: icons.FlipZIcon }[axis]),
    getValue: (instance: InitialInstance) => instance[`isFlipped${axis}`](),
    setValue: (instance: InitialInstance, value: boolean) => instance[`setFlipped${axis}`](value),
  });
  const buttons = [
    button('Flip horizontal', t('Flip horizontally'), 'X'),
    button('Flip vertical', t('Flip vertically'), 'Y'),
  ];
  if (metadata.hasDefaultBehavior('Scene3D::Base3DBehavior'))
    buttons.push(button('Flip Z', t('Flip along Z axis'), 'Z'));
  return [{ name: 'Flip', nonFieldType: 'toggleButtons', buttons }];
}

/** What the type of object gives its instances. The animation comes first. */
function makeCustomEntries(
  { target }: SceneEditor,
  reference: InitialInstance,
  metadata: ObjectMetadata,
): Entry[] {
  // A target without a global container passes its own container twice, as the calls on instances
  // take two.
  const containers = [
    target.globalObjectsContainer ?? target.objectsContainer,
    target.objectsContainer,
  ] as const;
  // Which properties exist is taken from the reference instance alone. The others are read by
  // name, and answer with an empty text for a property they lack.
  const schema = propertiesMapToSchema<InitialInstance>({
    properties: reference.getCustomProperties(...containers),
    layersContainer: target.layersContainer,
    shouldDisabledFieldsWithMixedValues: false,
    propertyGroups: metadata.getPropertyGroups(),
    // The map is asked for again at each reading, so the value is the instance's current one and
    // not that from when the schema was built.
    getPropertyValue(instance, name) {
      const properties = instance.getCustomProperties(...containers);
      return properties.has(name) ? properties.get(name).getValue() : '';
    },
    onUpdateProperty: (instance, name, value) => instance.updateCustomProperty(name, value, ...containers),
  });
  const entries: Entry[] = [];
  // Returns the fields without the animation, which it adds to entries as it meets it, inside
  // nested rows too. A row left without children is dropped. It must run before the content is
  // added, as this order is what puts the animation first.
  const takeAnimation = (fields: Schema<InitialInstance>): Entry[] =>
    fields.flatMap((field): Entry[] => {
      if ('children' in field) {
        const children = takeAnimation(field.children);
        return children.length > 0 ? [{ ...field, children }] : [];
      }
      // Items such as titles and buttons can carry a name too, so only an actual field called
      // "animation" is taken out.
      if (field.name !== 'animation' || 'nonFieldType' in field) return [field];
      entries.push({ ...row('Animation', [{ ...field, hideLabel: true }]), title: t('Animation') });
      return [];
    });
  const others = takeAnimation(schema);
  // The section title is added together with the fields, so an object with nothing but an
  // animation doesn't get an empty "Content" section.
  if (others.length > 0)
    entries.push({ name: 'Content', nonFieldType: 'sectionTitle', title: t('Content') }, ...others);
  return entries;
}

/**
 * The order of the returned array is the order in the panel. In 3D, Z joins X and Y in the
 * position row; in 2D a separate Z order field follows the position instead.
 */
export function buildInstanceSchema(
  editor: SceneEditor,
  reference: InitialInstance,
  metadata: ObjectMetadata,
): Schema<InitialInstance> {
  const is3D = metadata.isRenderedIn3D();
  const ObjectIcon = is3D ? icons.Object3DIcon : icons.Object2DIcon;
  const position = [number('X', t('X'), letter('X'), 'X'), number('Y', t('Y'), letter('Y'), 'Y')];
  const tilts = [
    number('Rotation X', t('Rotation (X)'), letter('X'), 'RotationX'),
    number('Rotation Y', t('Rotation (Y)'), letter('Y'), 'RotationY'),
  ];
  // The same angle serves both cases: in 3D it is the third of three rotations and gets the letter
  // Z, in 2D it stands alone with a turning arrow.
  const angle = number('Angle', t('Rotation (Z)'), is3D ? letter('Z') : icon(icons.AngleIcon), 'Angle');
  return [
    makeTitleRow(),
    {
      nonFieldType: 'button',
      label: t('Edit object'),
      disabled: 'onValuesDifferent',
      // The object's name is the value compared between instances: three instances of one object
      // leave the button usable, and one of another object disables it.
      getValue: (instance) => instance.getObjectName(),
      getIcon: (style) => <ObjectIcon style={style} />,
      onClick: (instance) => editObjectInPropertiesPanel(editor, instance.getObjectName()),
    },
    ...(is3D
      ? [row('Position', [...position, number('Z', t('Z'), letter('Z'), 'Z')])]
      : [row('Position', position), number('Z Order', t('Z Order'), icon(icons.ZOrderIcon), 'ZOrder')]),
    makeSizeRow(editor, is3D),
    ...(metadata.hasDefaultBehavior('OpacityCapability::OpacityBehavior') ? [opacityField] : []),
    {
      name: 'Layer',
      valueType: 'string',
      getLabel: () => t('Layer'),
      renderLeftIcon: icon(LayerIcon),
      // The layers are listed when the choices are asked for, not when the schema is built.
      getChoices: () => getLayerChoices(editor.target.layersContainer),
      getValue: (instance) => instance.getLayer(),
      setValue: (instance, value) => instance.setLayer(value),
    },
    { ...row('Rotation', makeFlipButtons(metadata)), title: t('Rotation') },
    is3D ? row('Rotation X and Y', [...tilts, angle]) : row('Rotation Z', [angle]),
    ...makeCustomEntries(editor, reference, metadata),
  ];
}
