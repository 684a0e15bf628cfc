/**
 * The first script of a preview in the web variant. The page has an opaque origin, so that a game reaches nothing of
 * the editor's. Such a page can neither fetch the game's files nor store anything: it asks the editor for both.
 */
import { LostFileError, setFileProvider } from '../engine';
import { hideWallets } from './hideWallets';
import { makeStorage } from './makeStorage';

type Script = { path: string } | { code: string };

/** Of a file: null if it is missing, and "lost" if the network or a server failed. */
type Content = Blob | 'lost' | null;

/** What the editor sends through the port. */
type EditorMessage =
  | { kind: 'storage'; items: Map<string, string> }
  | { kind: 'file'; requestId: number; content: Content }
  | { kind: 'debugger'; message: unknown };

/**
 * The opener stays known to this page alone: a website that a player goes on to could send the editor's tab elsewhere. A
 * page that is reloaded hears from the editor instead, which offers to connect it.
 */
async function findEditor(): Promise<Window> {
  if (window.parent !== window) return window.parent;
  const editor = window.opener ?? (await waitForOffer());
  window.opener = null;
  window.opener = editor;
  return editor;
}
const waitForOffer = (): Promise<Window> =>
  new Promise((resolve) =>
    window.addEventListener('message', function listen({ source, origin, data }) {
      if (origin !== new URL(location.href).origin || data !== 'offer connection') return;
      window.removeEventListener('message', listen);
      resolve(source as Window);
    }),
  );

let editor: Window;
/** Unlike a message to the window, one through a port never reaches the website that a player has gone on to. */
const { port1: port, port2: editorPort } = new MessageChannel();

/** Until the game's scripts have run, nobody listens to the editor: what it says would be lost. */
let markAsRunning = (): void => {};
const running = new Promise<void>((resolve) => {
  markAsRunning = resolve;
});

const requests = new Map<number, (content: Content) => void>();
let requestsCount = 0;

async function findFile(path: string): Promise<string | null> {
  // Files that are part of the project's data.
  if (/^(data|blob):/i.test(path)) return path;
  // Nobody would answer.
  if (editor.closed) return null;
  const content = await new Promise<Content>((resolve) => {
    const requestId = ++requestsCount;
    requests.set(requestId, resolve);
    port.postMessage({ kind: 'file', requestId, path });
  });
  if (content === 'lost') throw new LostFileError('the network or the server failed');
  return content && URL.createObjectURL(content);
}

async function connect(key: string): Promise<Map<string, string>> {
  editor = await findEditor();
  return new Promise((resolve) => {
    port.onmessage = ({ data }: MessageEvent<EditorMessage>) => {
      if (data.kind === 'storage') resolve(data.items);
      else if (data.kind === 'file') {
        requests.get(data.requestId)?.(data.content);
        requests.delete(data.requestId);
      }
      // The debugger's client listens to the window, as it does in pages that need no port.
      else
        void running.then(() =>
          window.dispatchEvent(new MessageEvent('message', { data: data.message, source: editor })),
        );
    };
    editor.postMessage({ command: 'connectSandbox', key }, '*', [editorPort]);
  });
}

function replaceStorages(items: ReadonlyMap<string, string>): void {
  const save = (key: string, text: string | null) => port.postMessage({ kind: 'store', key, text });
  const storages = {
    localStorage: makeStorage(items, save),
    sessionStorage: makeStorage(new Map(), () => {}),
  };
  for (const [name, value] of Object.entries(storages))
    Object.defineProperty(window, name, { value, configurable: true });
}

function run(url: string): Promise<void> {
  const script = document.createElement('script');
  // Scripts load at the same time, and run in their order.
  script.async = false;
  script.src = url;
  const hasRun = new Promise<void>((resolve, reject) => {
    script.onload = () => resolve();
    script.onerror = () => reject(new Error('a script of the game is missing'));
  });
  document.body.append(script);
  return hasRun;
}

function showMessage(text: string): void {
  const message = document.createElement('p');
  message.textContent = text;
  message.style.cssText = 'margin:20px;color:#999;font:15px system-ui,sans-serif';
  document.body.append(message);
}

/** In milliseconds: how long the editor may take before the player is told that there is none. */
const patience = 5000;

/** Runs the scripts of the page. The first is the engine. The key tells the editor that this is a page of its own. */
export async function playInSandbox(scripts: readonly Script[], key: string): Promise<void> {
  // A service worker of an earlier version doesn't isolate the page.
  if (self.origin !== 'null') {
    showMessage('The editor has just been updated. Close this window, and start the preview again.');
    return;
  }
  hideWallets();
  const timer = setTimeout(
    () => showMessage('The editor has this game no longer. Start the preview again from there.'),
    patience,
  );
  const items = await connect(key);
  clearTimeout(timer);
  replaceStorages(items);
  // The game may play without some of them.
  const urls = await Promise.all(
    scripts.map((script) =>
      'path' in script
        ? findFile(script.path).catch(() => null)
        : URL.createObjectURL(new Blob([script.code])),
    ),
  );
  const runs = urls.filter((url) => url !== null).map(run);
  void Promise.allSettled(runs).then(markAsRunning);
  const [engine, ...others] = runs;
  await engine;
  setFileProvider(findFile);
  await Promise.all(others);
}
