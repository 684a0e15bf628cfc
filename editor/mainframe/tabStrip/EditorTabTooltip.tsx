import { parseObjectTypeWithVariant } from '@editor/project/objects/objectTypeWithVariant';
import { i18n } from '@foundation/i18n';
import { Text } from '@ui/text/Text';
import type { EditorTab } from '../EditorTabsState';
import { editorKindRegistry } from '../editorKindRegistry';

/** Shows the full name and the kind of what a tab edits. */
export function EditorTabTooltip({ tab: { kind, projectItemName } }: { tab: EditorTab }) {
  const { kindLabel } = editorKindRegistry[kind];
  const name =
    kind === 'custom object' ? parseObjectTypeWithVariant(projectItemName).objectName : projectItemName;
  return (
    <>
      {name && <Text noMargin>{name}</Text>}
      {kindLabel && (
        <Text noMargin size={name ? 'body-small' : 'body'} color="secondary">
          {i18n._(kindLabel)}
        </Text>
      )}
    </>
  );
}
