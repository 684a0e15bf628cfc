/*
 * Checks the two states of a project in which exportWholeGame has to refuse before it touches any
 * file: extensions without their code, and a dialog with unapplied changes.
 */
import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import { unloadProjectEventsFunctionsExtensions } from '@editor/extensions/EventsFunctionsExtensionsLoader';
import { openInDialog } from '@editor/project/testing/openInDialog';
import { i18n } from '@foundation/i18n';
import { expect, it, vi } from 'vitest';
import { exportWholeGame } from './exportWholeGame';

vi.stubGlobal('vn', createCoreLibrary());

/**
 * Stands for the start of the real work: this error tells that the checks before it let the
 * project through.
 */
const files = {
  makeAbstractFileSystem() {
    throw new Error('It begins.');
  },
};
/**
 * Returns a function because toThrow has to make the call itself to catch the error.
 */
const start = (project: Project) => () =>
  exportWholeGame({ project, i18n }, { files, vnrtRoot: '', outputDir: '' }, undefined, null);

it('exports no game of a closed project without the code of its extensions', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  unloadProjectEventsFunctionsExtensions(project);
  // Without any extension there is no code to miss, so even an unloaded project gets through.
  expect(start(project)).toThrow('It begins.');
  project.insertNewEventsFunctionsExtension('Harbor', 0);
  expect(start(project)).toThrow('The project was closed');
});

it('exports no changes that an open dialog has only half made', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  openInDialog(project.getVariables());
  // The dialog has changed nothing yet, which is no reason to refuse; the call with 1 below is
  // what makes the difference.
  expect(start(project)).toThrow('It begins.');
  openInDialog(project.getVariables(), 1);
  expect(start(project)).toThrow('Apply or cancel');
});
