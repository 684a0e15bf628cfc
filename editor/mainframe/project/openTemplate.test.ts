import { startTestServices } from '@editor/services/testing/startTestServices';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { expect, it, vi } from 'vitest';
import { openTemplate } from './openTemplate';
import { makeTestFrame } from './testing/makeTestFrame';

vi.stubGlobal('window', { location: { href: 'https://editor.example/' } });
const services = await startTestServices();

it('tells whoever follows a link to an example that it could not be loaded', async () => {
  const { frame } = makeTestFrame([]);
  const showMessageBox = vi.spyOn(EditorWindow, 'showMessageBox').mockImplementation(() => {});
  vi.spyOn(console, 'error').mockImplementation(() => {});
  services.failNext('asset GET /example', 'nonsense');
  await openTemplate(frame, 'night-hopper');
  expect(showMessageBox).toHaveBeenCalledExactlyOnceWith(
    expect.stringContaining('Unable to fetch the example.'),
    'error',
  );
  expect(frame.store.getState()).toMatchObject({ loader: null, openedDialog: null });
});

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
