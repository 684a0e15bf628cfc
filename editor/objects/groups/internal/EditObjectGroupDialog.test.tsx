// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { isDrafted } from '@editor/project/edits/edit';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { type PreviewsState, PreviewsStateContext } from '@editor/workbench/usePreviews';
import { cleanup } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, test, vi } from 'vitest';

globalThis.vn = createCoreLibrary();
const { EditObjectGroupDialog } = await import('./EditObjectGroupDialog');
const { ObjectGroupVariablesDialog } = await import('@editor/variables/dialogs/ObjectGroupVariablesDialog');

test.each(['objects', 'variables'])(
  'tools leave the variables of objects alone while a dialog edits the %s of their group',
  (dialog) => {
    const project = vn.ProjectHelper.createNewVNRTProject();
    const layout = project.insertNewLayout('Shore', 0);
    const objectsContainer = layout.getObjects();
    const variables = objectsContainer.insertNewObject(project, 'Sprite', 'Gull', 0).getVariables();
    const group = objectsContainer.getObjectGroups().insertNew('Birds', 0);
    group.addObject('Gull');
    const projectScopedContainersAccessor = new ProjectScopedContainersAccessor({ project, layout });
    const place = { project, layout, objectsContainer, globalObjectsContainer: project.getObjects() };
    const previews = { hotReloadPreviewButtonProps: {} } as PreviewsState;
    renderWidget(
      <PreviewsStateContext value={previews}>
        {dialog === 'objects' ? (
          <EditObjectGroupDialog {...{ group, place, projectScopedContainersAccessor }} onClose={vi.fn()} />
        ) : (
          <ObjectGroupVariablesDialog
            {...{ project, projectScopedContainersAccessor }}
            objectGroup={group}
            onCancel={vi.fn()}
            onApply={vi.fn()}
          />
        )}
      </PreviewsStateContext>,
    );
    expect(isDrafted(variables)).toBe(true);
    cleanup();
    expect(isDrafted(variables)).toBe(false);
  },
);
