/** Pages of the games website that the editor embeds, and the messages with which they ask it for something. */
import { getServiceUrl } from '@foundation/services/serviceUrls';

export interface GamesPlatformFrameMessage {
  id: string;
  [field: string]: unknown;
}

/** The version of what is said in the messages. */
const gamesPlatformEmbedVersion = 'v1';

export function getEmbeddedPageUrl(path: string[], query: Record<string, string>): string {
  const place = ['app-embedded', gamesPlatformEmbedVersion, ...path.map(encodeURIComponent)].join('/');
  return `${getServiceUrl('gamesWebsite')}/${place}?${new URLSearchParams(query)}`;
}

const getWebsiteOrigin = (): string => new URL(getServiceUrl('gamesWebsite')).origin;

/**
 * Listens to the page in a frame, and to nothing else: other frames may show pages of the same website. Returns the
 * function that ends it.
 */
export function followEmbeddedPage(
  frame: HTMLIFrameElement,
  onMessage: (message: GamesPlatformFrameMessage) => void,
): () => void {
  // The frame may be in a window of its own.
  const owner = frame.ownerDocument.defaultView ?? window;
  const listen = ({ source, origin, data }: MessageEvent) => {
    if (source !== frame.contentWindow || origin !== getWebsiteOrigin()) return;
    const { id } = Object(data) as { id?: unknown };
    if (typeof id === 'string') onMessage(data as GamesPlatformFrameMessage);
  };
  owner.addEventListener('message', listen);
  return () => owner.removeEventListener('message', listen);
}

/** Reaches the website only, wherever the frame has gone meanwhile: messages can hold a token. */
export const postToEmbeddedPage = (frame: HTMLIFrameElement, message: object): void =>
  frame.contentWindow?.postMessage(message, getWebsiteOrigin());
