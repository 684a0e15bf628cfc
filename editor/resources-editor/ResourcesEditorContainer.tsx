import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import { RevisionsWhileShown } from '@foundation/hooks/useRevision';
import { ResourcesEditor } from './internal/ResourcesEditor';

/** The tab that lists the resources of the project. */
export const ResourcesEditorContainer = ({ project, isActive }: EditorContainerProps) =>
  project && (
    <RevisionsWhileShown isShown={isActive}>
      <ResourcesEditor key={project.ptr} project={project} />
    </RevisionsWhileShown>
  );
