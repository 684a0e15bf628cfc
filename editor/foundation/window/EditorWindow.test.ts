// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

/** A fake shell that records calls and returns canned answers. */
function makeShell(answers: Record<string, unknown> = {}) {
  const calls: unknown[][] = [];
  const service = (name: string): object =>
    new Proxy(
      {},
      {
        get: (_, member: string) =>
          member === 'promises'
            ? new Proxy(
                {},
                {
                  get:
                    (__, method: string) =>
                    async (...args: unknown[]) =>
                      run(name, method, args),
                },
              )
            : (...args: unknown[]) => run(name, member, args),
      },
    );
  const run = (name: string, method: string, args: unknown[]) => {
    if (method !== 'getInfo') calls.push([`${name}.${method}`, ...args]);
    return answers[`${name}.${method}`];
  };
  const services = Object.fromEntries(
    ['window', 'dialog', 'system', 'fs', 'clipboard'].map((name) => [name, service(name)]),
  );
  const invoke = async (...call: unknown[]) => void calls.push(call);
  return { calls, shell: { services, invoke, on: () => () => {} } };
}

/** The modules detect their environment once, when they load. */
async function load(answers?: Record<string, unknown>) {
  vi.resetModules();
  const { calls, shell } = makeShell(answers);
  vi.stubGlobal('desktopShell', answers && shell);
  return { calls, ...(await import('./EditorWindow')), ...(await import('./windowBackground')) };
}

const info = (platform: string) => ({ 'system.getInfo': { platform, isPackaged: true, workingFolder: '/' } });

beforeEach(() => {
  document.head.innerHTML = '<meta name="theme-color" content="#0c0c0d">';
});
afterEach(() => {
  vi.unstubAllGlobals();
  window.history.replaceState(null, '', '/');
});

describe('In a browser', () => {
  it('opens links to websites, its own pages and mail addresses, runs no script of a link, and says what was blocked', async () => {
    const { EditorWindow } = await load();
    const pages: { opener: unknown }[] = [];
    const open = vi.spyOn(window, 'open').mockImplementation(() => {
      pages.push({ opener: window });
      return pages.at(-1) as Window;
    });
    const refused = ['javascript:alert(1)', ' JavaScript:alert(1)', 'data:text/html,x', 'blob:x', 'https://'];
    for (const url of ['https://a.example/', 'templates/game/', ...refused])
      EditorWindow.openExternalURL(url);
    expect(open.mock.calls).toEqual([
      ['https://a.example/', '_blank'],
      [new URL('templates/game/', location.href).href, '_blank'],
    ]);
    expect(pages).toEqual([{ opener: null }, { opener: null }]);
    EditorWindow.openExternalURL('mailto:me@a.example');
    expect(open).toHaveBeenLastCalledWith('mailto:me@a.example', '_blank', 'noopener');
    open.mockReturnValue(null);
    EditorWindow.onPageBlocked = vi.fn();
    EditorWindow.openExternalURL('https://a.example/');
    expect(EditorWindow.onPageBlocked).toHaveBeenCalledWith('https://a.example/');
  });

  it('takes its arguments from the URL, and changes them there', async () => {
    const { EditorWindow } = await load();
    expect(EditorWindow.getArguments()).toEqual({ _: [] });
    window.history.replaceState(null, '', '/?project=https%3A%2F%2Fa.example%2Fgame.json&run-command=x');
    expect(EditorWindow.getArguments()['_']).toEqual(['https://a.example/game.json']);
    // Otherwise a link could keep errors and questions from the user.
    expect(EditorWindow.isRunningCommandFromCli()).toBe(false);
    EditorWindow.removeArguments(['run-command', 'project']);
    EditorWindow.addArguments({ 'initial-dialog': 'store' });
    expect(window.location.search).toBe('?initial-dialog=store');
  });

  it('keeps the context menu of text fields only', async () => {
    const { EditorWindow } = await load();
    EditorWindow.setUpContextMenu();
    document.body.innerHTML = '<p>text</p><input><div contenteditable="true"><b>bold</b></div>';
    const showsMenu = (selector: string) =>
      document
        .querySelector(selector)!
        .dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }));
    expect(['p', 'input', 'b'].map(showsMenu)).toEqual([false, true, true]);
  });
});

describe('In the desktop application', () => {
  it('understands what the user answered', async () => {
    const answers: Record<string, unknown> = info('linux');
    const { EditorWindow } = await load(answers);
    const ask = (answer: number) => {
      answers['dialog.showMessageBox'] = answer;
      return [EditorWindow.showYesNoCancelDialog('Save?'), EditorWindow.showConfirmDialog('Save?')];
    };
    expect([0, 1, 2].map(ask)).toEqual([
      ['yes', true],
      ['cancel', false],
      ['no', false],
    ]);
  });

  it('colours the title bar of a window once for each colour', async () => {
    const { calls, EditorWindow, registerTitleBarOverlayTarget } = await load(info('linux'));
    const popOut = document.implementation.createHTMLDocument();
    registerTitleBarOverlayTarget(popOut, 'pop-out-1');
    EditorWindow.setWindowBackgroundColor('#f0f0f0');
    EditorWindow.setWindowBackgroundColor('#f0f0f0');
    EditorWindow.setWindowBackgroundColor('#0c0c0d', popOut);
    expect(calls).toEqual([
      ['titlebar-set-overlay-options', { color: '#f0f0f0', symbolColor: '#000000' }, undefined],
      ['titlebar-set-overlay-options', { color: '#0c0c0d', symbolColor: '#ffffff' }, 'pop-out-1'],
    ]);
    expect(document.querySelector('meta')?.content).toBe('#f0f0f0');
  });

  it('takes bounds in device pixels on Windows', async () => {
    vi.stubGlobal('devicePixelRatio', 1.5);
    const { calls, EditorWindow } = await load(info('win32'));
    EditorWindow.setBounds(150, 150, 900, 600);
    expect(calls).toEqual([
      ['window.setBounds', { x: 100, y: 100, width: 600, height: 400 }],
      ['window.showInactive'],
    ]);
  });

  it('hides a window that the user works in only when forced', async () => {
    const { calls, EditorWindow } = await load({ ...info('linux'), 'window.isFocused': true });
    EditorWindow.hide();
    expect(calls).toEqual([['window.isFocused']]);
    EditorWindow.hide(true);
    expect(calls).toContainEqual(['window.hide']);
  });
});
