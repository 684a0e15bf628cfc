import type { NamedPropertyDescriptor } from '@core/library';
import {
  type PropertyList,
  pastePropertiesFromClipboard,
  propertiesClipboard,
} from '@editor/extensions/edits/properties';
import { mapVector } from '@editor/project/mapFor';
import { t } from '@foundation/i18n';
import { PasteIcon } from '@ui/icons/icons';
import { EmptyStatePlaceholder } from '@ui/status/EmptyStatePlaceholder';
import { Text } from '@ui/text/Text';
import type { RevealRequest } from './fields';
import { PropertyBlock } from './PropertyBlock';
import { type Change, useReplacementQuestion } from './useDeclarationEdits';

interface EventsBasedEntityPropertiesEditorProps {
  list: PropertyList;
  change: Change;
  revealed: RevealRequest<NamedPropertyDescriptor> | null;
  onAdd(): void;
  onFocusProperty?(name: string, isSharedProperties: boolean): void;
}

/** Every property of a list, under the names of its folders. */
export function EventsBasedEntityPropertiesEditor({
  list,
  change,
  revealed,
  onAdd,
  onFocusProperty,
}: EventsBasedEntityPropertiesEditorProps) {
  const { properties } = list;
  const confirmReplacement = useReplacementQuestion('properties');
  if (properties.getCount() === 0)
    return (
      <EmptyStatePlaceholder
        title={t('Add your first property')}
        description={
          list.scope.eventsBasedBehavior
            ? t('Properties store data inside behaviors.')
            : t('Properties store data inside objects.')
        }
        actionLabel={t('Add a property')}
        onAction={onAdd}
        helpPagePath="/behaviors/events-based-behaviors"
        helpPageAnchor="add-and-use-properties-in-a-behavior"
        secondaryActionLabel={propertiesClipboard.hasContent() ? t('Paste') : undefined}
        secondaryActionIcon={<PasteIcon />}
        onSecondaryAction={() =>
          void pastePropertiesFromClipboard(list, properties.getRootFolder(), 0, confirmReplacement)
        }
      />
    );

  return mapVector(properties.getAllPropertyFolderOrProperty(), (node) =>
    node.isFolder() ? (
      <Text key={node.ptr} size="sub-title" noMargin>
        {node.getFolderName()}
      </Text>
    ) : (
      <PropertyBlock
        key={node.ptr}
        list={list}
        property={node.getProperty()}
        change={change}
        revealed={revealed}
        onFocus={() => onFocusProperty?.(node.getProperty().getName(), list.isShared)}
      />
    ),
  );
}
