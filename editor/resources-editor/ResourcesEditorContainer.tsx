import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import { ResourcesEditor } from './internal/ResourcesEditor';

/** The tab that lists the resources of the project. */
export const ResourcesEditorContainer = ({ project }: EditorContainerProps) =>
  project && <ResourcesEditor key={project.ptr} project={project} />;
