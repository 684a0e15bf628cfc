/** In characters: encoding that many takes a few milliseconds. */
const longestPiece = 1_000_000;

const isHalfCharacter = (code: number): boolean => code >= 0xd800 && code <= 0xdbff;

function* cut(text: string): Generator<string> {
  for (let start = 0, end = 0; start < text.length; start = end) {
    end = start + longestPiece;
    while (isHalfCharacter(text.charCodeAt(end - 1))) end++;
    yield text.slice(start, end);
  }
}

/** Returns the texts one after the other in UTF-8, for `runInSlices`: those of a large project take long. */
export function* encodeInSteps(texts: Iterable<string>): Generator<undefined, Uint8Array<ArrayBuffer>> {
  const encoder = new TextEncoder();
  const pieces: Uint8Array[] = [];
  let length = 0;
  for (const text of texts)
    for (const part of cut(text)) {
      const piece = encoder.encode(part);
      length += piece.length;
      pieces.push(piece);
      yield;
    }
  const bytes = new Uint8Array(length);
  let position = 0;
  for (const piece of pieces) {
    bytes.set(piece, position);
    position += piece.length;
    yield;
  }
  return bytes;
}
