/*
 * Shows the placeholder for an editor, and meanwhile reports which scene previews should start
 * with.
 */
import type { Project } from '@core/library';
import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import type { PreviewedLayout } from '@editor/workbench/usePreviews';
import { usePreviews } from '@editor/workbench/usePreviews';
import { useEffect } from 'react';
import { EditorNotBuilt, type EditorNotBuiltProps } from './EditorNotBuilt';

interface SceneNotBuiltProps
  extends EditorNotBuiltProps,
    Pick<EditorContainerProps, 'project' | 'projectItemName' | 'isActive'> {
  /**
   * Should keep its identity between renders, as a new function makes the effect run again.
   */
  getPreviewedLayout: (project: Project, projectItemName: string) => PreviewedLayout;
}

/** The same for what can be played: previews start with the scene that is shown. */
export function SceneNotBuilt({
  project,
  projectItemName,
  isActive,
  getPreviewedLayout,
  ...message
}: SceneNotBuiltProps) {
  const { setPreviewedLayout } = usePreviews();
  // Only the active tab reports its scene. Nothing is reset when it becomes inactive, so the last
  // scene stays until another tab sets its own.
  useEffect(() => {
    if (project && isActive) setPreviewedLayout(getPreviewedLayout(project, projectItemName));
  }, [project, projectItemName, isActive, setPreviewedLayout, getPreviewedLayout]);
  return <EditorNotBuilt {...message} />;
}
