import { optionalRequire } from './optionalRequire';
import { SafeExtractor } from './SafeExtractor';

/** Makes it unlikely that a text copied elsewhere passes for a content of the editor. */
const signature = 'kV7dQ2mXr9TbL4c';
const kindMarker = (kind: string): string => `VARNOTH_${kind}_CLIPBOARD_KIND-${signature}`;

/** Where the marker begins in the text: the kind is its first value. */
const markerPosition = '{"000kind":"'.length;

/** The system's clipboard, so that a copy reaches the editor's other windows. A browser page has a text of its own. */
const systemClipboard = optionalRequire('clipboard');
let pageText = '';

/** What a menu asks for item by item is read once: the page stands still meanwhile, long for a long text. */
let latestText: string | null = null;

function readText(): string {
  if (!systemClipboard) return pageText;
  if (latestText === null) {
    latestText = systemClipboard.readText();
    // Other programs may copy something as soon as the page goes on.
    setTimeout(() => {
      latestText = null;
    });
  }
  return latestText;
}

function writeText(text: string): void {
  latestText = null;
  if (systemClipboard) systemClipboard.writeText(text);
  else pageText = text;
}

/**
 * The editor's clipboard for everything but texts. Who copies names the kind of the content, and only a paste of the
 * same kind finds it.
 */
export class Clipboard {
  static set(kind: string, content: unknown): void {
    writeText(JSON.stringify({ '000kind': kindMarker(kind), content }));
  }

  static has(kind: string): boolean {
    return readText().startsWith(kindMarker(kind), markerPosition);
  }

  /** Read what comes out with `SafeExtractor`: people can change the system's clipboard. */
  static get(kind: string): unknown {
    const text = readText();
    if (!text.startsWith(kindMarker(kind), markerPosition)) return null;
    try {
      return SafeExtractor.extractObject(JSON.parse(text))?.['content'] ?? null;
    } catch {
      console.warn('The clipboard content is not valid JSON');
      return null;
    }
  }
}

/** Plain text, for other programs. */
export const copyTextToSystemClipboard = (text: string): Promise<void> => navigator.clipboard.writeText(text);
