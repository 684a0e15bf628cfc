// @vitest-environment happy-dom
import type { BuildMainMenuProps } from '@editor/mainframe/BuildMainMenuProps';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import { DesktopMainMenu } from './DesktopMainMenu';

/**
 * vi.mock is moved above the imports, so the map that its factory uses has to be hoisted as well.
 */
const listeners = vi.hoisted(() => new Map<string, (...args: unknown[]) => void>());
vi.mock('@foundation/optionalRequire', () => {
  const channels = {
    // Keeps one listener per event, so a later registration under the same name replaces the
    // earlier one.
    on(event: string, listener: () => void) {
      listeners.set(event, listener);
      return () => listeners.delete(event);
    },
    send() {},
  };
  // Any other module is reported as absent.
  return { isDesktop: true, optionalRequire: (name: string) => (name === 'channels' ? channels : null) };
});

it('leaves the editor alone while a preview has the focus, and closes that one', () => {
  // The menu also asks the document for the focus, so the test controls that answer along with the
  // window events.
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  const runEvent = vi.fn();
  // splice empties the recorded calls, so each check sees just the events since the last one.
  const takeEvents = () => runEvent.mock.calls.splice(0).map(([event]) => event);
  const onClosePreview = vi.fn();
  renderWidget(
    <DesktopMainMenu
      props={
        { recentProjectFiles: [], userShortcutMap: {} } as Partial<BuildMainMenuProps> as BuildMainMenuProps
      }
      runEvent={runEvent}
      extraCallbacks={{ onClosePreview }}
    />,
    { preferences: { useShortcutToClosePreviewWindow: true } },
  );
  // Plays an event from the main process; it throws if the menu doesn't listen to it.
  const hear = (event: string, ...args: unknown[]) => listeners.get(event)!(...args);

  hear('main-menu-save');
  expect(takeEvents()).toEqual(['main-menu-save']);
  hear('application-window-focus', { windowId: 7, isEditor: false });
  // Of the three, save is dropped, close goes to preview 7, and update-status still reaches the
  // editor because it is no command of the user.
  for (const event of ['main-menu-save', 'main-menu-close', 'update-status']) hear(event);
  expect(onClosePreview).toHaveBeenCalledExactlyOnceWith(7);
  expect(takeEvents()).toEqual(['update-status']);
  // So it seems to the page while its window is minimized.
  hasFocus.mockReturnValue(true);
  hear('main-menu-close');
  // The count includes the first closing: the preview is closed again although the document claims
  // to have the focus.
  expect([onClosePreview.mock.calls.length, takeEvents()]).toEqual([2, []]);
  hasFocus.mockReturnValue(false);

  // Leaving a preview focuses the editor again.
  hear('application-window-blur', { windowId: 7, isEditor: false });
  for (const event of ['main-menu-save', 'main-menu-close']) hear(event);
  expect(takeEvents()).toEqual(['main-menu-save', 'main-menu-close']);

  // A window tells that it has lost the focus after the next one has got it.
  hear('application-window-focus', { windowId: 7, isEditor: false });
  hear('application-window-focus', { windowId: 8, isEditor: false });
  // This late blur names window 7 while 8 has the focus. Clearing the focus without comparing ids
  // would send the next close to the editor.
  hear('application-window-blur', { windowId: 7, isEditor: false });
  hear('main-menu-close');
  expect(onClosePreview).toHaveBeenLastCalledWith(8);
  // The same order between two editor windows: the focus has left preview 8, so closing is the
  // editor's matter again.
  hear('application-window-focus', { windowId: 2, isEditor: true });
  hear('application-window-blur', { windowId: 1, isEditor: true });
  hear('main-menu-close');
  expect(takeEvents()).toEqual(['main-menu-close']);
});
