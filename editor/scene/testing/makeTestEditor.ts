import { createCoreLibrary } from '@core/initialize';
import type { InitialInstance } from '@core/library';
import type { JsonRecord } from '@core/serialization/json';
import type { InstanceData } from '@core/tables/savedFormat';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import type { Workbench } from '@editor/workbench/Workbench';
import { onTestFinished, vi } from 'vitest';
import type { InstanceShape } from '../geometry/InstanceMeasurer';
import { followProject } from '../model/followProject';
import { SceneEditor } from '../model/SceneEditor';
import { makeLayoutTarget } from '../model/SceneTarget';

globalThis.vn ??= createCoreLibrary();

export const testShape: InstanceShape = {
  defaultWidth: 100,
  defaultHeight: 50,
  defaultDepth: 0,
  originX: 0,
  originY: 0,
  centerX: 0.5,
  centerY: 0.5,
  isRenderedIn3D: false,
};

/** An editor without a screen, on a scene with the layer "Top" and the objects "Crate" and "Tree", all 100 × 50. */
export function makeTestEditor(
  records: JsonRecord[] = [],
  project = vn.ProjectHelper.createNewVNRTProject(),
) {
  const layout = project.insertNewLayout(`Scene ${project.getLayoutsCount() + 1}`, 0);
  layout.getLayers().insertNewLayer('Top', 1);
  for (const name of ['Crate', 'Tree']) layout.getObjects().insertNewObject(project, 'Sprite', name, 0);
  layout.getInitialInstances().load(records.map((record) => ({ name: 'Crate', ...record })));

  const projectItems = { onExtractAsExternalLayout: vi.fn(), onExtractAsEventBasedObject: vi.fn() };
  const editor = new SceneEditor({
    editorId: layout.getName(),
    target: makeLayoutTarget(project, layout),
    projectScopedContainersAccessor: new ProjectScopedContainersAccessor({ project, layout }),
    workbench: { projectItems } as unknown as Workbench,
    getInstanceShape: () => testShape,
  });
  editor.view.resize(800, 600);
  onTestFinished(followProject(editor));
  const { instances } = layout.getInitialInstances();
  const read = (...keys: (keyof InstanceData)[]) =>
    layout.getInitialInstances().instances.map((instance) => keys.map((key) => instance.save()[key]));
  return {
    editor,
    project,
    layout,
    projectItems,
    read,
    instances: [...instances] as [InitialInstance, ...InitialInstance[]],
  };
}
