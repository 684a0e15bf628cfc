import type { WatcherMessage } from './page/watcher';

type Members = Record<string, unknown>;
const isString = (value: unknown): boolean => typeof value === 'string';

const checks: Record<WatcherMessage['type'], (message: Members) => boolean> = {
  ready: () => true,
  focus: () => true,
  blur: () => true,
  resize: () => true,
  hidden: () => true,
  title: ({ title }) => isString(title),
  shortcut: ({ shortcut }) => typeof (shortcut as Members | undefined)?.['keyCode'] === 'number',
  key: ({ key }) => typeof (key as Members | undefined)?.['keyCode'] === 'number',
  navigate: ({ url }) => isString(url),
  open: ({ url, frameName }) => isString(url) && isString(frameName),
};

/** Returns null for anything malformed: the watcher passes on values that come from the page's scripts. */
export function readWatcherMessage(payload: string): WatcherMessage | null {
  try {
    const message = JSON.parse(payload) as WatcherMessage;
    return Object.hasOwn(checks, message.type) && checks[message.type]({ ...message }) ? message : null;
  } catch {
    return null;
  }
}
