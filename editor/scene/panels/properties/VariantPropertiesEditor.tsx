/*
 * Edits the area of a custom object's variant: a row with the minimum and maximum for each axis,
 * and a button that fits the area to the content. Bounds typed in a field go through setBound and
 * are then announced as a properties edit of the scene editor's target. The button takes another
 * path, from the measured content to an area written through the target.
 */
import type { EventsBasedObject, EventsBasedObjectVariant } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { CompactPropertiesEditor } from '@editor/properties/compact/CompactPropertiesEditor';
import type { PropertiesEditorField, Schema } from '@editor/properties/schema/PropertiesEditorField';
import { t } from '@foundation/i18n';
import { useSceneEditor } from '../../model/useSceneEditor';
import {
  type Axis,
  fitAreaToContent,
  readVariantArea,
  setBound,
  writeVariantArea,
} from '../../operations/variantArea';
import { Object2DIcon, Object3DIcon } from './icons';
import { PanelScrollView } from './sections/PanelParts';

/**
 * The axis and the side are put together into the names of the variant's getters: for "X" the
 * fields read getAreaMinX and getAreaMaxX. Writing goes through setBound rather than a setter of
 * the variant, with "Min" or "Max" telling it which side was typed.
 */
const boundsRow = (
  axis: Axis,
  minLabel: string,
  maxLabel: string,
): PropertiesEditorField<EventsBasedObjectVariant> => ({
  name: `AreaBound${axis}`,
  type: 'row',
  preventWrap: true,
  children: [
    {
      name: `AreaMin${axis}`,
      valueType: 'number',
      getLabel: () => minLabel,
      getValue: (variant) => variant[`getAreaMin${axis}`](),
      setValue: (variant, value) => setBound(variant, axis, 'Min', value),
    },
    {
      name: `AreaMax${axis}`,
      valueType: 'number',
      getLabel: () => maxLabel,
      getValue: (variant) => variant[`getAreaMax${axis}`](),
      setValue: (variant, value) => setBound(variant, axis, 'Max', value),
    },
  ],
});

export function CompactEventsBasedObjectVariantPropertiesEditor({
  eventsBasedObject: object,
  variant,
}: {
  eventsBasedObject: EventsBasedObject;
  variant: EventsBasedObjectVariant;
}) {
  const { target, measurer } = useSceneEditor();
  useEditRevision(['properties', 'extensions']);
  const Icon = object.isRenderedIn3D() ? Object3DIcon : Object2DIcon;
  // Built on each render, so the Z row and the icon follow the object when it switches between 2D
  // and 3D.
  const schema: Schema<EventsBasedObjectVariant> = [
    {
      name: 'Variant',
      nonFieldType: 'title',
      title: t('Custom object variant'),
      renderLeftIcon: (className) => <Icon className={className} />,
      // An empty full name falls back to the object's internal name, so the title is not blank.
      getValue: () => object.getFullName() || object.getName(),
    },
    { name: 'Bounds', nonFieldType: 'sectionTitle', title: t('Bounds') },
    boundsRow('X', t('Left'), t('Right')),
    boundsRow('Y', t('Top'), t('Bottom')),
    ...(object.isRenderedIn3D() ? [boundsRow('Z', t('Z min'), t('Z max'))] : []),
    {
      nonFieldType: 'button',
      label: t('Fit to content'),
      onClick() {
        // The measurer may have no bounds to give, in which case the click changes nothing and the
        // current area stays.
        const content = measurer.getContentAABB();
        if (content) writeVariantArea(target, readVariantArea(target, fitAreaToContent(content)));
      },
    },
  ];
  return (
    <PanelScrollView id="scene-editor-events-based-object-variant-properties">
      <CompactPropertiesEditor
        schema={schema}
        instances={[variant]}
        onInstancesModified={() => edit({ kind: 'properties', place: target })}
      />
    </PanelScrollView>
  );
}
