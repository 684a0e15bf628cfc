// @vitest-environment happy-dom
import { screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { renderWidget } from '../testing/renderWidget';
import { ElementWithContextMenu } from './ElementWithContextMenu';
import type { MenuItemTemplate } from './MenuItemTemplate';

/**
 * Opens the menu by a click on its button, so that the tests go through the component that closes
 * and rebuilds it.
 */
async function openMenu(buildMenuTemplate: () => MenuItemTemplate[]) {
  const { user } = renderWidget(
    <ElementWithContextMenu
      buildMenuTemplate={buildMenuTemplate}
      element={<button type="button">Open</button>}
    />,
  );
  await user.click(screen.getByText('Open'));
  return user;
}

const isOpen = () => screen.queryByRole('menu') !== null;

test('an entry runs and closes the menu; one without an action does neither', async () => {
  const click = vi.fn();
  const user = await openMenu(() => [
    { label: 'Nothing' },
    { label: 'Cut', click },
    { label: 'Gone', visible: false },
  ]);
  expect(screen.getAllByRole('menuitem').map(({ textContent }) => textContent)).toEqual(['Nothing', 'Cut']);
  await user.click(screen.getByText('Nothing'));
  expect(isOpen()).toBe(true);
  await user.click(screen.getByText('Cut'));
  expect(click).toHaveBeenCalledOnce();
  // The menu leaves the document only after its closing transition, hence the wait.
  await waitFor(() => expect(isOpen()).toBe(false));
});

test('a checkbox item keeps the menu open and shows its new state', async () => {
  // The builder reads this variable anew at each call, so the row shows the change only if the
  // menu is built again after the click.
  let checked = false;
  const user = await openMenu(() => [
    {
      label: 'Grid',
      type: 'checkbox',
      checked,
      click: async () => {
        checked = !checked;
      },
    },
  ]);
  await user.click(screen.getByRole('menuitemcheckbox', { name: 'Grid', checked: false }));
  await screen.findByRole('menuitemcheckbox', { name: 'Grid', checked: true });
});

test('Escape closes the menu while the mouse holds a submenu open', async () => {
  const user = await openMenu(() => [{ label: 'Move', submenu: [{ label: 'To Enemies' }] }]);
  // Opened by hovering, the submenu doesn't take the focus, so the Escape below has to be caught
  // at the document, and closes both levels.
  await user.hover(screen.getByText('Move'));
  await screen.findByText('To Enemies');
  await user.keyboard('{Escape}');
  await waitFor(() => expect(isOpen()).toBe(false));
});

test('a submenu stays open while the mouse crosses other rows on its way there', async () => {
  const submenuOf = (name: string) => [{ label: `To ${name}` }];
  const user = await openMenu(() =>
    ['Enemies', 'Scenery'].map((label) => ({ label, submenu: submenuOf(label) })),
  );
  const moveTo = (text: string, x: number, y: number) =>
    user.pointer({ target: screen.getByText(text), coords: { x, y } });
  await moveTo('Enemies', 20, 10);
  await screen.findByText('To Enemies');
  // The parent menu is hidden from assistive technology while another is above it; without the
  // option, it would be missing here and the submenu would come first.
  const [, submenu] = screen.getAllByRole('menu', { hidden: true });
  // The test DOM computes no layout, so the box of the submenu is set by hand.
  vi.spyOn(submenu!, 'getBoundingClientRect').mockReturnValue(new DOMRect(100, 0, 100, 90));
  // The first move opened the submenu; this second one gives the start of the way.
  await moveTo('Enemies', 30, 15);
  // At x 60 the pointer has gone 30 of 70 pixels, so the way spans y from about 4.6 to 51.1: 40 is
  // on it, and the 80 further down isn't.
  await moveTo('Scenery', 60, 40);
  expect(screen.queryByText('To Scenery')).toBeNull();
  await moveTo('Scenery', 60, 80);
  await screen.findByText('To Scenery');
});

test('a submenu that covers its row, as in a narrow window, follows the mouse', async () => {
  const user = await openMenu(() => [{ label: 'Move', submenu: [{ label: 'To Enemies' }] }]);
  await user.pointer({ target: screen.getByText('Move'), coords: { x: 20, y: 10 } });
  const entry = await screen.findByText('To Enemies');
  const [, submenu] = screen.getAllByRole('menu', { hidden: true });
  // The box reaches from x 10 to 110 and so covers the start at 30. The move to the entry lies on
  // the way by its numbers, but its target is outside the parent menu, so it isn't held back.
  vi.spyOn(submenu!, 'getBoundingClientRect').mockReturnValue(new DOMRect(10, 0, 100, 90));
  await user.pointer({ target: screen.getByText('Move'), coords: { x: 30, y: 15 } });
  await user.pointer({ target: entry, coords: { x: 60, y: 20 } });
  expect(document.activeElement?.textContent).toBe('To Enemies');
});

test('keys go on from the entry under the mouse', async () => {
  const user = await openMenu(() => ['Cut', 'Copy', 'Paste'].map((label) => ({ label })));
  const [, copy, paste] = screen.getAllByRole('menuitem');
  await user.pointer({ target: copy! });
  expect(document.activeElement).toBe(copy);
  await user.keyboard('{ArrowDown}');
  expect(document.activeElement).toBe(paste);
});

test('submenus open and close by keyboard', async () => {
  const click = vi.fn();
  const user = await openMenu(() => [{ label: 'Move', submenu: [{ label: 'To Enemies', click }] }]);
  await user.keyboard('{ArrowRight}');
  await screen.findByText('To Enemies');
  await user.keyboard('{ArrowLeft}');
  await waitFor(() => expect(screen.queryByText('To Enemies')).toBeNull());
  await user.keyboard('{ArrowRight}');
  // Opened by key, the submenu moves the focus to its first entry, which Enter then chooses.
  await waitFor(() => expect(document.activeElement?.textContent).toBe('To Enemies'));
  await user.keyboard('{Enter}');
  expect(click).toHaveBeenCalledOnce();
});
