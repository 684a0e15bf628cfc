/*
 * Loads the editor's script and stylesheet into the document of a window, and keeps one promise
 * for each document. The themes are defined before that promise resolves, so callers can set any
 * of them right away.
 */
import { codeEditorThemes } from '../codeEditorThemes';
import { loadRuntimeTypings } from './loadRuntimeTypings';
import type { Monaco } from './monacoEntry';

const loads = new WeakMap<Document, Promise<Monaco>>();
/**
 * Shared by all windows. After one failure the next script address ends in "monaco.js?retry=1",
 * which counts as another module.
 */
let attempts = 0;

function addElement(element: HTMLLinkElement | HTMLScriptElement): Promise<unknown> {
  return new Promise((resolve, reject) => {
    element.onload = resolve;
    element.onerror = () => reject(new Error('A file of the code editor could not be loaded.'));
    element.ownerDocument.head.append(element);
  });
}

async function load(target: Document): Promise<Monaco> {
  const getUrl = (name: string) => new URL(`external/monaco/${name}`, document.baseURI).href;
  // Some browsers remember that a module failed.
  const src = getUrl(attempts > 0 ? `monaco.js?retry=${attempts}` : 'monaco.js');
  await Promise.all([
    addElement(
      Object.assign(target.createElement('link'), { rel: 'stylesheet', href: getUrl('monaco.css') }),
    ),
    addElement(Object.assign(target.createElement('script'), { type: 'module', src })),
  ]);
  // A module script's load event fires after it has run, so its global is expected on the target's
  // own window by now.
  const { monaco } = target.defaultView as unknown as { monaco?: Monaco };
  if (!monaco) throw new Error('The code editor failed to start.');
  for (const { themeName, themeData } of codeEditorThemes)
    if (themeData) monaco.editor.defineTheme(themeName, themeData);
  // Not awaited: an editor can open first and get its completions later.
  void loadRuntimeTypings(monaco);
  return monaco;
}

/** Once for each window: the editor listens to the window that loaded it. A failed load is tried again. */
export function loadMonaco(target: Document): Promise<Monaco> {
  const loading =
    loads.get(target) ??
    load(target).catch((error) => {
      attempts++;
      loads.delete(target);
      throw error;
    });
  // Stored while still pending, so that editors mounted together share one load.
  loads.set(target, loading);
  return loading;
}
