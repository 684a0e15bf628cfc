// @vitest-environment happy-dom

import { CommandManager, CommandManagerContext } from '@editor/commands/CommandManager';
import { bindCommand } from '@editor/commands/useCommands';
import { act, screen } from '@testing-library/react';
import { LoaderModal } from '@ui/dialogs/LoaderModal';
import { renderWidget } from '@ui/testing/renderWidget';
import { createRef } from 'react';
import { expect, test, vi } from 'vitest';
import { CommandPalette, type CommandPaletteHandle } from './CommandPalette';
import { frameCommands } from './frameCommands';

test('the palette and its text stay while a loader has the focus', async () => {
  const commandManager = new CommandManager();
  const handler = vi.fn();
  const { RELOAD_PROJECT, OPEN_HOME_PAGE } = frameCommands;
  for (const command of [RELOAD_PROJECT, OPEN_HOME_PAGE])
    commandManager.registerCommand({ ...bindCommand(command, vi.fn()), isEnabled: () => true, handler });
  const palette = createRef<CommandPaletteHandle>();
  const showPage = (isLoading: boolean) => (
    <CommandManagerContext value={commandManager}>
      <CommandPalette ref={palette} />
      <LoaderModal showImmediately={isLoading} />
    </CommandManagerContext>
  );
  const { user, rerender } = renderWidget(showPage(false));
  act(() => palette.current?.open());
  await user.type(await screen.findByRole('combobox'), 'Reload');
  rerender(showPage(true));
  rerender(showPage(false));
  expect(document.activeElement).toBe(await screen.findByRole('combobox'));
  expect(screen.getAllByRole('option')).toHaveLength(1);
  await user.keyboard('{Enter}');
  expect(handler).toHaveBeenCalledOnce();

  act(() => palette.current?.open());
  await user.type(await screen.findByRole('combobox'), '{Escape}');
  expect(screen.queryByRole('combobox')).toBeNull();
});
