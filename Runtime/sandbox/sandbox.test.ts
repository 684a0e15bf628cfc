// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { playInSandbox } from './index';

test('the game hears what the editor has said while its scripts were loading', async () => {
  vi.stubGlobal('origin', 'null');
  const scripts: HTMLScriptElement[] = [];
  vi.spyOn(document.body, 'append').mockImplementation(
    (script) => void scripts.push(script as HTMLScriptElement),
  );
  const editor = {
    postMessage(_request: unknown, _origin: string, [port]: [MessagePort]) {
      port.postMessage({ kind: 'storage', items: new Map() });
      port.postMessage({ kind: 'debugger', message: { command: 'hotReload' } });
    },
  };
  vi.stubGlobal('opener', editor);

  void playInSandbox([{ code: '' }], 'key');
  await expect.poll(() => scripts).toHaveLength(1);
  const heard = vi.fn();
  window.addEventListener('message', ({ data }) => heard(data));
  scripts[0]!.onload!(new Event('load'));
  await expect.poll(() => heard.mock.calls).toEqual([[{ command: 'hotReload' }]]);
});
