/*
 * Checks each shortcut in its Mac, PC and phone form by switching a stubbed platform between the
 * calls.
 */
import { expect, test, vi } from 'vitest';
import { formatAcceleratorForDisplay } from './formatAcceleratorForDisplay';

/**
 * Mock factories are moved above the imports, so the object they read must be hoisted as well.
 */
const platform = vi.hoisted(() => ({ name: '' }));
vi.mock('@foundation/window/platform', () => ({
  isMacLike: () => platform.name === 'Mac',
  isMobile: () => platform.name === 'phone',
}));

test.each([
  ['CmdOrCtrl+Shift+Z', '⌘⇧Z', 'Ctrl+Shift+Z'],
  ['CmdOrCtrl+Delete', '⌘⌦', 'Ctrl+DEL'],
  ['Shift+numadd', '⇧+', 'Shift++'],
])('%s is %s on a Mac and %s elsewhere', (accelerator, onMac, elsewhere) => {
  const shownOn = (name: string) => {
    platform.name = name;
    return formatAcceleratorForDisplay(accelerator);
  };
  expect([shownOn('Mac'), shownOn('PC'), shownOn('phone')]).toEqual([onMac, elsewhere, '']);
});
