/*
 * Draws the fields for one behavior shared by several items, where an item is a behavior or an
 * instance's override of it. Reads and writes go through the accessors in the options, so the same
 * fields serve both cases. Anchor behaviors get two dedicated fields above the generic editor, and
 * both routes report their changes through one callback.
 */
import {
  type AnchorFieldProps,
  HorizontalAnchorField,
  VerticalAnchorField,
} from '@editor/objects/behaviors/anchor/AnchorFields';
import { CompactPropertiesEditorByVisibility } from '@editor/properties/compact/CompactPropertiesEditor';
import type { Schema } from '@editor/properties/schema/PropertiesEditorField';
import { propertiesMapToSchema } from '@editor/properties/schema/propertiesMapToSchema';
import { t } from '@foundation/i18n';
import { useSceneEditor } from '../../../model/useSceneEditor';

interface BehaviorFieldsProps<Item> {
  behaviorType: string;
  /** Behaviors, or the instances that override one. */
  items: readonly Item[];
  options: Parameters<typeof propertiesMapToSchema<Item>>[0];
  customizeBasicSchema?(schema: Schema<Item>): Schema<Item>;
  onModified(fieldName: string): void;
}

export function BehaviorFields<Item>({
  behaviorType,
  items,
  options,
  onModified,
  ...props
}: BehaviorFieldsProps<Item>) {
  const { project } = useSceneEditor().target;
  const anchors: AnchorFieldProps = {
    getPropertyValue(name) {
      // The set drops equal values: '5' and '5' give '5', while '5' and '7' leave a second entry
      // and give an empty string. No items give an empty string too.
      const [value = '', ...others] = new Set(items.map((item) => options.getPropertyValue(item, name)));
      return others.length > 0 ? '' : value;
    },
    onUpdateProperty(name, value) {
      // All items are written before the single report, so the listener sees them in their final
      // state.
      for (const item of items) options.onUpdateProperty(item, name, value);
      onModified('anchor');
    },
  };
  return (
    <>
      {behaviorType === 'AnchorBehavior::AnchorBehavior' && (
        <>
          <HorizontalAnchorField {...anchors} />
          <VerticalAnchorField {...anchors} />
        </>
      )}
      <CompactPropertiesEditorByVisibility
        {...props}
        project={project}
        schema={propertiesMapToSchema(options)}
        instances={items}
        placeholder={t('Nothing to configure for this behavior.')}
        onInstancesModified={(_items, fieldName) => onModified(fieldName)}
      />
    </>
  );
}
