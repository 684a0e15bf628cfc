// @vitest-environment happy-dom

import { CommandManager, CommandManagerContext } from '@editor/commands/CommandManager';
import { act, screen } from '@testing-library/react';
import { LoaderModal } from '@ui/dialogs/LoaderModal';
import { renderWidget } from '@ui/testing/renderWidget';
import { createRef } from 'react';
import { expect, test, vi } from 'vitest';
import { CommandPalette, type CommandPaletteHandle } from './CommandPalette';

test('the palette and its text stay while a loader has the focus', async () => {
  const commandManager = new CommandManager();
  const handler = vi.fn();
  commandManager.registerCommand('RELOAD_PROJECT', { handler });
  commandManager.registerCommand('OPEN_HOME_PAGE', { handler() {} });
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
