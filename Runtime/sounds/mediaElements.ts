export const oggType = 'audio/ogg';

/** How files begin: where, with what, and their type. */
const signatures: [offset: number, text: string, type: string][] = [
  [0, 'OggS', oggType],
  [0, 'RIFF', 'audio/wav'],
  [0, 'fLaC', 'audio/flac'],
  [0, 'ID3', 'audio/mpeg'],
  [0, '\xff\xf1', 'audio/aac'],
  [0, '\xff\xf9', 'audio/aac'],
  [0, '\xff', 'audio/mpeg'],
  [4, 'ftypM4A', 'audio/mp4'],
  [4, 'ftyp', 'video/mp4'],
  [0, '\x1a\x45\xdf\xa3', 'video/webm'],
];

/** For the URL of an audio or video element. Safari plays nothing without a type, and not all servers send one. */
export function makeMediaFile(bytes: ArrayBuffer): Blob {
  const start = String.fromCharCode(...new Uint8Array(bytes.slice(0, 16)));
  const [, , type] = signatures.find(([offset, text]) => start.startsWith(text, offset)) ?? [];
  return new Blob([bytes], { type });
}

/** Null for elements whose own volume works. */
const gains = new WeakMap<HTMLMediaElement, GainNode | null>();

/**
 * On iPhones and iPads, elements are always at full volume. Trying doesn't tell: they only take a new volume back after
 * the script has ended.
 */
const hasFixedVolumes = (): boolean => /^Apple/.test(navigator.vendor) && navigator.maxTouchPoints > 0;

/** From 0 to 1. Where elements have no volume of their own, their sound goes through a gain node. */
export function setElementVolume(
  element: HTMLMediaElement,
  volume: number,
  getContext: () => AudioContext | null,
): void {
  if (!gains.has(element)) gains.set(element, makeGain(element, getContext));
  const gain = gains.get(element);
  if (!gain) {
    element.volume = volume;
    return;
  }
  gain.gain.value = volume;
  gain.connect(gain.context.destination);
}
function makeGain(element: HTMLMediaElement, getContext: () => AudioContext | null): GainNode | null {
  const context = hasFixedVolumes() ? getContext() : null;
  if (!context) return null;
  const gain = context.createGain();
  context.createMediaElementSource(element).connect(gain);
  return gain;
}

/**
 * For an element that plays nothing more, or something else later. Browsers only have so many decoders, and keep each until
 * its element has no source.
 */
export function releaseMediaElement(element: HTMLMediaElement): void {
  element.removeAttribute('src');
  element.load();
  gains.get(element)?.disconnect();
}
