// @vitest-environment happy-dom
import { msg } from '@foundation/i18n';
import { screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { FlatButton } from '../buttons/FlatButton';
import { SemiControlledTextField } from '../fields/SemiControlledTextField';
import { renderWidget } from '../testing/renderWidget';
import { UiThemeProvider } from '../themes/UiThemeProvider';
import { PortalContainerContext } from '../window/PortalContainerContext';
import { Dialog, type DialogProps } from './Dialog';
import { LoaderModal } from './LoaderModal';
import { subscribeToOpenedDialogsCount } from './openedDialogsCount';

/** Records what the dialog calls, and which keys leave it. */
function renderDialog(props: Partial<DialogProps>, preferences = {}) {
  const calls: string[] = [];
  const record = (name: string) => () => calls.push(name);
  const { user } = renderWidget(
    // biome-ignore lint/a11y/noStaticElementInteractions: it only listens
    <div onKeyDown={({ key }) => calls.push(`outside ${key}`)}>
      <Dialog open title="Scene" onRequestClose={record('cancel')} onApply={record('apply')} {...props}>
        <SemiControlledTextField
          value=""
          onChange={(text) => calls.push(`name ${text}`)}
          commitOnBlur
          autoFocus="desktop"
        />
      </Dialog>
    </div>,
    { preferences },
  );
  return { calls, user };
}

test.each<[string, Partial<DialogProps>, string, string[]]>([
  ['Escape cancels', {}, '{Escape}', ['cancel']],
  ['but not what must be answered', { cannotBeDismissed: true }, '{Escape}', []],
  [
    'Ctrl+Enter applies, with what was typed last',
    {},
    'a{Control>}{Enter}',
    ['outside a', 'outside Control', 'name a', 'apply'],
  ],
  [
    'without something to apply, the keys pass',
    { onApply: undefined },
    '{Control>}{Enter}',
    ['outside Control', 'outside Enter'],
  ],
])('%s', async (_title, props, keys, expected) => {
  const { calls, user } = renderDialog(props);
  await user.keyboard(keys);
  expect(calls).toEqual(expected);
});

test('Escape closes the dialog of its window, although another window has opened one since', () => {
  const otherWindow = document.implementation.createHTMLDocument();
  Object.defineProperty(otherWindow, 'defaultView', { value: window });
  const close = vi.fn();
  renderWidget(
    <>
      <PortalContainerContext value={otherWindow.body}>
        <UiThemeProvider>
          <Dialog open title="Popped out" onRequestClose={close} />
        </UiThemeProvider>
      </PortalContainerContext>
      <Dialog open title="Main" />
    </>,
  );
  otherWindow
    .querySelector('[role="dialog"]')!
    .dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  expect(close).toHaveBeenCalledOnce();
});

function TwoDialogs() {
  const [openedCount, setOpenedCount] = useState(2);
  return [1, 2].map((count) => (
    <Dialog key={count} open={openedCount >= count} onRequestClose={() => setOpenedCount(count - 1)}>
      <input aria-label={`Field ${count}`} />
    </Dialog>
  ));
}

test('two presses of Escape close two dialogs, though the first one is still fading out', async () => {
  const { user } = renderWidget(<TwoDialogs />);
  await user.keyboard('{Escape}');
  screen.getByLabelText('Field 1').focus();
  await user.keyboard('{Escape}');
  await vi.waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
});

function RenameDialog({ rename }: { rename: (name: string) => void }) {
  const [name, setName] = useState('');
  return (
    <Dialog open onApply={() => rename(name)}>
      <SemiControlledTextField value={name} onChange={setName} commitOnBlur autoFocus="desktop" />
    </Dialog>
  );
}

test('Ctrl+Enter commits the field before it applies', async () => {
  const rename = vi.fn();
  const { user } = renderWidget(<RenameDialog rename={rename} />);
  await user.keyboard('Boss{Control>}{Enter}');
  expect(rename.mock.calls).toEqual([['Boss']]);
});

test.each([
  { behavior: 'nothing', props: {}, expected: [] },
  { behavior: 'cancel', props: {}, expected: ['cancel'] },
  { behavior: 'apply', props: {}, expected: ['apply'] },
  { behavior: 'apply', props: { onApply: undefined }, expected: ['cancel'] },
  { behavior: 'cancel', props: { cannotBeDismissed: true }, expected: [] },
])('a click outside does what the preferences say: $behavior', async ({ behavior, props, expected }) => {
  const { calls, user } = renderDialog(props, { backdropClickBehavior: behavior });
  await user.click(document.querySelector('.MuiDialog-container')!);
  expect(calls.filter((call) => !call.startsWith('name'))).toEqual(expected);
});

test('a loader returns the focus, unless a dialog that opened over it has it', () => {
  const showPage = (isLoading: boolean, isAsking = false) => [
    <input key="editor" aria-label="Editor" />,
    <LoaderModal key="loader" showImmediately={isLoading} />,
    isAsking && (
      <Dialog key="question" open>
        <input autoFocus aria-label="Answer" />
      </Dialog>
    ),
  ];
  const { rerender } = renderWidget(showPage(false));
  const getFocus = () => document.activeElement?.getAttribute('aria-label');
  screen.getByLabelText('Editor').focus();
  rerender(showPage(true));
  expect(getFocus()).toBe('Loading');
  rerender(showPage(false));
  expect(getFocus()).toBe('Editor');
  rerender(showPage(true));
  rerender(showPage(true, true));
  rerender(showPage(false, true));
  expect(getFocus()).toBe('Answer');
});

test('a loader keeps its message while it fades out', () => {
  const { rerender } = renderWidget(<LoaderModal showImmediately message={msg('Saving...')} />);
  rerender(<LoaderModal />);
  expect(screen.getByText('Saving...')).toBeTruthy();
});

test('a loader that closes gives the page back to screen readers at once', () => {
  const showPage = (isLoading: boolean) => [
    <button key="page" type="button">
      Page
    </button>,
    <LoaderModal key="loader" showImmediately={isLoading} />,
  ];
  const { rerender } = renderWidget(showPage(true));
  expect(screen.queryByRole('button')).toBeNull();
  rerender(showPage(false));
  expect(screen.getByRole('button').textContent).toBe('Page');
});

test('a dialog without buttons has no bar for them', () => {
  renderDialog({ actions: [null] });
  const buttons = screen.getAllByRole('button').map((button) => button.getAttribute('aria-label'));
  expect(buttons).toEqual(['Close']);
});

test('listeners are notified of the number of open dialogs', () => {
  const listener = vi.fn();
  const { rerender, unmount } = renderWidget([<Dialog key="a" open />, <Dialog key="b" open />]);
  const unsubscribe = subscribeToOpenedDialogsCount(listener);
  rerender([
    <Dialog key="a" open />,
    <Dialog key="b" open={false} actions={[<FlatButton key="c" label="" />]} />,
  ]);
  unmount();
  unsubscribe();
  expect(listener.mock.calls.map(([state]) => state.openedDialogsCount)).toEqual([2, 1, 0]);
});

test('when the row that has the focus is deleted, the next one gets it', async () => {
  const showRows = (names: string[]) => (
    <Dialog open title="Scenes">
      {names.map((name) => (
        <FlatButton key={name} label={name} />
      ))}
    </Dialog>
  );
  const { rerender } = renderWidget(showRows(['A', 'B', 'C']));
  screen.getByText('B').closest('button')!.focus();
  rerender(showRows(['A', 'C']));
  await vi.waitFor(() => expect(document.activeElement?.textContent).toBe('C'));
});
