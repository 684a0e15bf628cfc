// @vitest-environment happy-dom

import type { Project } from '@core/library';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it } from 'vitest';
import { ResourceManagementContext } from '../ResourceManagementContext';
import type { ResourceExternalEditor, ResourceManagementProps } from '../ResourceManagementProps';
import { useExternalEditor } from './useExternalEditor';

/**
 * Gets one function for each edit that starts, so its length counts the opened windows. Calling an
 * entry ends that edit with null.
 */
const closeWindow: (() => void)[] = [];
const editor = {
  edit: () => new Promise((resolve) => closeWindow.push(() => resolve(null))),
} as Partial<ResourceExternalEditor> as ResourceExternalEditor;

/**
 * Each Field calls the hook for itself, so two of them show that the lock holds across components.
 */
function Field() {
  const { editWith } = useExternalEditor({} as Project);
  const edit = () => void editWith(editor, { resourceNames: [], extraOptions: {} as never });
  return (
    <button type="button" onClick={edit}>
      Edit
    </button>
  );
}

it('opens one window for a double click, and keeps the page open meanwhile', async () => {
  const management = { getStorageProvider() {} } as unknown as ResourceManagementProps;
  const { user, getAllByRole } = renderWidget(
    <ResourceManagementContext value={management}>
      <Field />
      <Field />
    </ResourceManagementContext>,
  );
  const [first, second] = getAllByRole('button');
  // dispatchEvent returns false when a listener has prevented a cancelable event, so false means
  // that the page is kept open.
  const mayClose = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  await user.dblClick(first!);
  await user.click(second!);
  expect(closeWindow).toHaveLength(1);
  expect(mayClose()).toBe(false);

  closeWindow[0]!();
  // The hook removes its listener only after the awaited edit has settled, which is later than
  // this call, hence the polling.
  await expect.poll(mayClose).toBe(true);
  await user.click(second!);
  expect(closeWindow).toHaveLength(2);
});
