// @vitest-environment happy-dom

import { createCoreLibrary } from '@core/initialize';
import { buildRichProject } from '@core/testing/richProject';
import { defineCommands } from '@editor/commands/Command';
import { CommandManager, CommandManagerContext } from '@editor/commands/CommandManager';
import { useCommands } from '@editor/commands/useCommands';
import { edit } from '@editor/project/edits/edit';
import { useEditRevision, useProjectEdits } from '@editor/project/edits/useProjectEdits';
import { renameItem } from '@editor/project/items/itemEdits';
import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import { EditorToolbar } from '@editor/workbench/EditorToolbar';
import { useProjectFileState } from '@editor/workbench/useProjectFiles';
import { msg } from '@foundation/i18n';
import { act, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { useEffect, useImperativeHandle } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { editorKindRegistry } from '../editorKindRegistry';
import { openTab } from '../navigation/openProjectItems';
import { makeTestFrame } from '../project/testing/makeTestFrame';
import { FrameProvider } from '../providers/FrameProvider';
import type { Frame } from '../state/Frame';
import { EditorTabsPane } from './EditorTabsPane';

// Set while the module loads, so it is there before beforeEach builds a project.
vi.stubGlobal('vn', createCoreLibrary());

/**
 * What the editors and the command did, in order. The tests share it, so they empty it before the
 * step that they check.
 */
const calls: string[] = [];
const commandManager = new CommandManager();
let frame: Frame;

/**
 * The handler gets the name that the editor hands to useCommands, which shows in the log whose
 * command ran.
 */
const commands = defineCommands<string>('SCENE')({
  OPEN_OBJECTS_PANEL: { displayText: msg('Objects'), handler: (name) => calls.push(`objects of ${name}`) },
});

/** A minimal editor. */
function SceneEditor({ ref, project, projectItemName: name, isActive }: EditorContainerProps) {
  // Makes the editor depend on the state of the project file, so that a change of it gives the
  // shown editor a reason to render.
  useProjectFileState();
  useEditRevision(['projectItems']);
  // Without a dependency list, this logs each committed render. The `void` keeps the number that
  // push returns from being taken for a cleanup function.
  useEffect(() => void calls.push(`render ${name}`));
  useImperativeHandle(ref, () => ({
    getLayout: () => project?.getLayout(name) ?? null,
    saveUiSettings: () => calls.push(`save settings of ${name}`),
  }));
  // Hidden editors stay mounted, so their listeners still hear of edits.
  useProjectEdits(({ target }) => calls.push(`${name} hears of ${target.place.layout?.getName()}`));
  useCommands(commands, name);
  return (
    <>
      <EditorToolbar>
        <button type="button">Tools of {name}</button>
      </EditorToolbar>
      <p>{`${name} is ${isActive ? 'shown' : 'hidden'}`}</p>
    </>
  );
}

/**
 * The registry is shared by the whole module, so the real component is kept here and put back
 * after each test.
 */
const { component } = editorKindRegistry.layout;
beforeEach(() => {
  editorKindRegistry.layout.component = SceneEditor;
  ({ frame } = makeTestFrame([]));
  frame.store.update({ currentProject: buildRichProject() });
  // Shore is opened last and is therefore the active tab. Menu hasn't been shown yet, so its
  // editor isn't mounted.
  for (const projectItemName of ['Menu', 'Shore']) openTab(frame, { kind: 'layout', projectItemName });
  renderWidget(
    <CommandManagerContext value={commandManager}>
      <FrameProvider frame={frame} variant={frame.getServices().variant}>
        <EditorTabsPane paneIdentifier="center" isLeftMostPane isRightMostPane />
      </FrameProvider>
    </CommandManagerContext>,
  );
});
afterEach(() => {
  editorKindRegistry.layout.component = component;
});

/**
 * Empties the array in place, because the editors keep pushing to the same one.
 */
const takeCalls = () => calls.splice(0);
const show = (name: string) => act(() => screen.getByRole('tab', { name }).click());

it('an editor has the toolbar and the commands while it is shown, and does not render while hidden', () => {
  expect(screen.getByText('Tools of Shore')).toBeTruthy();
  expect(screen.queryByText(/Menu is/)).toBeNull();

  show('Menu');
  expect(screen.getByText('Tools of Menu')).toBeTruthy();
  expect(screen.queryByText('Tools of Shore')).toBeNull();
  // Shore was shown before, so it stays in the document with `display: none`, where a query by
  // text still finds it.
  expect(screen.getByText('Shore is hidden')).toBeTruthy();
  // Drops what mounting and switching logged.
  takeCalls();
  commandManager.getNamedCommand('OPEN_OBJECTS_PANEL')?.handler?.();
  act(() => frame.store.update({ currentFileMetadata: { fileIdentifier: 'saved' } }));
  // The command belongs to the shown editor. Both editors use the file state, yet the update
  // renders Menu alone.
  expect(takeCalls()).toEqual(['objects of Menu', 'render Menu']);
});

it('a hidden editor follows the new name of what it edits', () => {
  show('Menu');
  const project = frame.store.getState().currentProject!;
  // The memo in TabContent lets a hidden tab render once its tab object differs, which is how the
  // new name reaches the editor.
  act(() => void renameItem(project, { kind: 'scene', name: 'Shore' }, 'Coast'));
  expect(screen.getByText('Coast is hidden')).toBeTruthy();
});

it('an editor is notified of what others change, and saves its view state before its tab closes', async () => {
  show('Menu');
  takeCalls();
  const project = frame.store.getState().currentProject!;
  edit({ kind: 'objects', place: { project, layout: project.getLayout('Menu') } });
  // Sorted, so that the order in which the editors are notified doesn't matter.
  expect(takeCalls().sort()).toEqual(['Menu hears of Menu', 'Shore hears of Menu']);

  const closeButton = screen.getByRole('tab', { name: 'Menu' }).nextElementSibling as HTMLElement;
  // The async act also waits for the promises that closing a tab goes through.
  await act(async () => closeButton.click());
  // Both editors save their settings, although one tab closes. This comes before Shore renders as
  // the tab now shown, and Menu doesn't render again.
  expect(takeCalls()).toEqual(['save settings of Menu', 'save settings of Shore', 'render Shore']);
  expect(screen.queryByText(/Menu is/)).toBeNull();
});
