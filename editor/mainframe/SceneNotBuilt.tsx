import type { Project } from '@core/library';
import type { EditorContainerProps, PreviewedLayout } from '@editor/workbench/EditorContainerProps';
import { useEffect } from 'react';
import { EditorNotBuilt, type EditorNotBuiltProps } from './EditorNotBuilt';

interface SceneNotBuiltProps
  extends EditorNotBuiltProps,
    Pick<EditorContainerProps, 'project' | 'projectItemName' | 'isActive' | 'setPreviewedLayout'> {
  getPreviewedLayout: (project: Project, projectItemName: string) => PreviewedLayout;
}

/** The same for what can be played: previews start with the scene that is shown. */
export function SceneNotBuilt({
  project,
  projectItemName,
  isActive,
  setPreviewedLayout,
  getPreviewedLayout,
  ...message
}: SceneNotBuiltProps) {
  useEffect(() => {
    if (project && isActive) setPreviewedLayout(getPreviewedLayout(project, projectItemName));
  }, [project, projectItemName, isActive, setPreviewedLayout, getPreviewedLayout]);
  return <EditorNotBuilt {...message} />;
}
