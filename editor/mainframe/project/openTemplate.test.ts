import { startTestServices } from '@editor/services/testing/startTestServices';
import { expect, it, vi } from 'vitest';
import { openTemplate } from './openTemplate';
import { makeTestFrame } from './testing/makeTestFrame';

vi.stubGlobal('window', { location: { href: 'https://editor.example/' } });
await startTestServices();

it('waits visibly for an example of the online services, and not for one that comes with the editor', async () => {
  const { frame } = makeTestFrame([]);
  const getState = () => {
    const { loader, openedDialog } = frame.store.getState();
    const example = openedDialog?.name === 'new project' && openedDialog.example?.slug;
    return { isLoading: loader !== null, example };
  };
  void openTemplate(frame, 'cloud-hopper');
  expect(getState()).toEqual({ isLoading: false, example: 'cloud-hopper' });
  const opening = openTemplate(frame, 'night-hopper');
  expect(getState().isLoading).toBe(true);
  await opening;
  expect(getState()).toEqual({ isLoading: false, example: 'night-hopper' });
});
