import type { Project } from '@core/library';
import { i18n, type MessageDescriptor } from '@foundation/i18n';
import { CenteredEmptyMessage } from '@ui/EmptyMessage';
import { useImperativeHandle } from 'react';
import type { EditorContainer } from './EditorContainer';
import type { EditorContainerProps } from './EditorContainerProps';

interface EditorNotBuiltProps extends EditorContainerProps {
  message: MessageDescriptor;
  /** How the main frame knows what is edited, so that the tab closes when it is deleted. */
  getItem?: (project: Project, name: string) => Partial<EditorContainer>;
}

/** Stands in a tab whose editor isn't there yet, and says so in one sentence. */
export function EditorNotBuilt({
  ref,
  project,
  projectItemName,
  setToolbar,
  message,
  getItem,
}: EditorNotBuiltProps) {
  useImperativeHandle(ref, () => ({
    getProject: () => project,
    updateToolbar: () => setToolbar(null),
    ...(project && getItem?.(project, projectItemName)),
  }));
  return <CenteredEmptyMessage>{i18n._(message)}</CenteredEmptyMessage>;
}
