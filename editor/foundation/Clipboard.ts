import { optionalRequire } from './optionalRequire';
import { SafeExtractor } from './SafeExtractor';
import { getActiveWindow } from './window/activeWindow';

/** Makes it unlikely that text copied elsewhere is mistaken for editor content. */
const signature = 'kV7dQ2mXr9TbL4c';
const kindMarker = (kind: string): string => `VARNOTH_${kind}_CLIPBOARD_KIND-${signature}`;

/** Where the marker starts in the text: the kind is its first value. */
const markerPosition = '{"000kind":"'.length;

/**
 * The system's clipboard, so that a copy reaches the editor's other windows. A browser page uses an in-memory string
 * instead.
 */
const systemClipboard = optionalRequire('clipboard');
let pageText = '';
/** What this page has copied last. */
let ownText: string | null = null;
let getOwnContent: (() => unknown) | undefined;

/** Cached, since a menu asks once per item and each read blocks the page. */
let latestText: string | null = null;

function readText(): string {
  if (!systemClipboard) return pageText;
  if (latestText === null) {
    latestText = systemClipboard.readText();
    // The cache only lasts for this task: other programs may copy something afterwards.
    setTimeout(() => {
      latestText = null;
    });
  }
  return latestText;
}

function writeText(text: string): void {
  latestText = null;
  ownText = text;
  if (systemClipboard) systemClipboard.writeText(text);
  else pageText = text;
}

/**
 * The editor's clipboard for everything but plain text. The caller names the kind of the content, and only a paste of
 * the same kind finds it.
 */
export class Clipboard {
  /** With `getLatest`, this page gets the content as it is by then. */
  static set(kind: string, content: unknown, getLatest?: () => unknown): void {
    writeText(JSON.stringify({ '000kind': kindMarker(kind), content }));
    getOwnContent = getLatest;
  }

  static has(kind: string): boolean {
    return readText().startsWith(kindMarker(kind), markerPosition);
  }

  /** Whether it still holds what this page has copied: anything else can come from another program, or a website. */
  static isOwn(): boolean {
    return readText() === ownText;
  }

  /** Read what comes out with `SafeExtractor`: users can change the system's clipboard. */
  static get(kind: string): unknown {
    const text = readText();
    if (!text.startsWith(kindMarker(kind), markerPosition)) return null;
    if (getOwnContent && text === ownText) return getOwnContent();
    try {
      return SafeExtractor.extractObject(JSON.parse(text))?.['content'] ?? null;
    } catch {
      console.warn('The clipboard content is not valid JSON');
      return null;
    }
  }
}

/** Plain text, for other programs. */
export const copyTextToSystemClipboard = (text: string): Promise<void> =>
  getActiveWindow().navigator.clipboard.writeText(text);
