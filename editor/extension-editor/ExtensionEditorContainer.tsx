/*
 * Looks the extension up by the name of the project item and shows its editor, or a message if
 * there is none.
 */
import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import { t } from '@foundation/i18n';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { EventsFunctionsExtensionEditor } from './EventsFunctionsExtensionEditor';

/** The tab of an extension, which it finds by name. */
export function ExtensionEditorContainer(props: EditorContainerProps<'events functions extension'>) {
  const { project, projectItemName: name } = props;
  // A missing project also ends here, since the negated undefined is true.
  if (!project?.hasEventsFunctionsExtensionNamed(name))
    return <CenteredEmptyMessage>{t('No extension called {name} found!', { name })}</CenteredEmptyMessage>;
  // Keyed by pointer below: another extension gets a fresh editor, even under the same name.
  const extension = project.getEventsFunctionsExtension(name);
  return (
    <EventsFunctionsExtensionEditor key={extension.ptr} {...props} project={project} extension={extension} />
  );
}
