import { i18n, msg } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { NotLoggedInError } from '@foundation/services/WebApiError';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { expect, it, vi } from 'vitest';
import { failureAlert } from './failureAlert';

it.each([
  [new TypeError('Failed to fetch'), 'Verify your internet connection'],
  [new NotLoggedInError(), 'You are no longer logged in.'],
  [new Error('There is no space left on the disk.'), 'There is no space left on the disk.'],
])('says why something failed, in alerts and boxes: %s', (error, reason) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const showBox = vi.spyOn(EditorWindow, 'showMessageBox').mockImplementation(() => {});
  const alert = failureAlert(msg('Unable to install'), error, msg('The asset is missing.'));
  showErrorBox({ message: 'The asset is missing.', rawError: error, errorId: 'install' });
  const texts = [i18n._(alert.message), showBox.mock.lastCall![0]];
  for (const text of texts) {
    expect(text).toMatch(/^The asset is missing\.\n\n/);
    expect(text).toContain(reason);
    expect(text.includes('internet')).toBe(reason.includes('internet'));
  }
});
