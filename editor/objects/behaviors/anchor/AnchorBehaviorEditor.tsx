/*
 * Puts two simple choices, one for each axis, above the full list of properties of the anchor
 * behavior. Both parts read and write the same properties, so they agree after the host renders
 * again.
 */
import { t } from '@foundation/i18n';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Text } from '@ui/text/Text';
import type { BehaviorEditorProps } from '../BehaviorEditorProps';
import { DefaultBehaviorEditor } from '../DefaultBehaviorEditor';
import { type AnchorFieldProps, HorizontalAnchorField, VerticalAnchorField } from './AnchorFields';
import { getBasicAnchor, horizontalAnchorMapping, verticalAnchorMapping } from './basicAnchors';

export function AnchorBehaviorEditor(props: BehaviorEditorProps) {
  const properties = props.behaviors[0]?.getProperties();
  if (!properties) return null;
  const field: AnchorFieldProps = {
    // The first behavior alone decides what the buttons show, while an update below goes to all of
    // them.
    getPropertyValue: (name) => properties.get(name).getValue(),
    onUpdateProperty(name, value) {
      for (const behavior of props.behaviors) behavior.updateProperty(name, value);
      props.onBehaviorUpdated();
    },
  };
  // Opens the advanced section when the buttons can't tell the whole story, as with a left edge on
  // "WindowLeft" and a right edge on "WindowCenter", which match no basic anchor.
  const isAdvanced =
    field.getPropertyValue('relativeToOriginalWindowSize') === 'false' ||
    [horizontalAnchorMapping, verticalAnchorMapping].some(
      (mapping) => getBasicAnchor(mapping, field.getPropertyValue) === 'Advanced',
    );
  return (
    <ColumnStack noMargin expand>
      <Text size="sub-title" noMargin>
        {t('Horizontal anchor')}
      </Text>
      <HorizontalAnchorField {...field} />
      <Text size="sub-title" noMargin>
        {t('Vertical anchor')}
      </Text>
      <VerticalAnchorField {...field} />
      <DefaultBehaviorEditor {...props} isAdvancedSectionInitiallyUncollapsed={isAdvanced} />
    </ColumnStack>
  );
}
