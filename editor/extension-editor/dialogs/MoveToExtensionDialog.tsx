/*
 * Lists the extensions of a project as destinations for a move and reports the chosen one by name.
 * Extensions from the store are left out, while the excluded extension stays in the list but is
 * disabled. The component neither moves anything nor closes itself; both are up to the callbacks.
 */
import type { Project } from '@core/library';
import { getExtensions, isExtensionFromStore } from '@editor/project/extensions';
import { t } from '@foundation/i18n';
import { List } from '@ui/lists/List';
import { ListIcon } from '@ui/lists/ListIcon';
import { ListItem } from '@ui/lists/ListItem';
import { Text } from '@ui/text/Text';
import { ChoiceDialog } from './ChoiceDialog';

interface MoveToExtensionDialogProps {
  project: Project;
  /**
   * Text that is already translated, since it is rendered as it comes.
   */
  message: string;
  /**
   * Compared with each extension's name. If it is "Kit0", the entry "Kit0" is shown disabled and
   * the others can be clicked.
   */
  excludedExtensionName: string;
  onChoose(extensionName: string): void;
  onCancel(): void;
}

export function MoveToExtensionDialog(props: MoveToExtensionDialogProps) {
  // The next update from the store would drop what was moved into one of those.
  const extensions = getExtensions(props.project).filter((extension) => !isExtensionFromStore(extension));
  return (
    <ChoiceDialog title={t('Move to another extension')} onCancel={props.onCancel}>
      <Text>{props.message}</Text>
      <List>
        {extensions.map((extension) => (
          <ListItem
            key={extension.ptr}
            primaryText={extension.getName()}
            leftIcon={
              <ListIcon
                src={extension.getIconUrl() || 'res/functions/extension_black.svg'}
                iconSize={16}
                padding={2}
                useExactIconSize
              />
            }
            disabled={extension.getName() === props.excludedExtensionName}
            onClick={() => props.onChoose(extension.getName())}
          />
        ))}
      </List>
    </ChoiceDialog>
  );
}
