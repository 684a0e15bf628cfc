import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import { unloadProjectEventsFunctionsExtensions } from '@editor/extensions/EventsFunctionsExtensionsLoader';
import { i18n } from '@foundation/i18n';
import { expect, it, vi } from 'vitest';
import { exportWholeGame } from './exportWholeGame';

vi.stubGlobal('vn', createCoreLibrary());

it('exports no game of a closed project without the code of its extensions', () => {
  const files = {
    makeAbstractFileSystem() {
      throw new Error('It begins.');
    },
  };
  const start = (project: Project) => () =>
    exportWholeGame({ project, i18n }, { files, vnrtRoot: '', outputDir: '' }, undefined, null);
  const project = vn.ProjectHelper.createNewVNRTProject();
  unloadProjectEventsFunctionsExtensions(project);
  expect(start(project)).toThrow('It begins.');
  project.insertNewEventsFunctionsExtension('Harbor', 0);
  expect(start(project)).toThrow('The project was closed');
});
