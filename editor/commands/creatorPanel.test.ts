// @vitest-environment happy-dom
import { leaveRoomForPanel } from '@foundation/window/pageWidth';
import { expect, it, vi } from 'vitest';
import { closeCreatorPanel, toggleCreatorPanel } from './creatorPanel';

/**
 * Hoisted because vi.mock is moved above the imports, and its factory needs this function.
 */
const invoke = vi.hoisted(() => vi.fn<() => Promise<void>>());
vi.mock('@foundation/optionalRequire', () => ({ optionalRequire: () => ({ invoke }) }));

it('closes a panel that is still opening, but opens none', async () => {
  // No request is pending and the page fills the window, so nothing may be invoked.
  await closeCreatorPanel();
  expect(invoke).not.toHaveBeenCalled();

  let showPage = () => {};
  invoke.mockReturnValueOnce(
    new Promise((resolve) => {
      showPage = resolve;
    }),
  );
  void toggleCreatorPanel();
  // Ignored, as the first request is still pending.
  void toggleCreatorPanel();
  leaveRoomForPanel(300);
  const closed = closeCreatorPanel();
  expect(invoke).toHaveBeenCalledOnce();
  showPage();
  await closed;
  // One call opened the panel, the other closed it.
  expect(invoke).toHaveBeenCalledTimes(2);
});
