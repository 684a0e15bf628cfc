const codeOf = (character: string): number => character.charCodeAt(0);
const quote = codeOf('"');
const backslash = codeOf('\\');
const comma = codeOf(',');
const colon = codeOf(':');
const space = codeOf(' ');
const lineFeed = codeOf('\n');
// Brackets and braces differ in one bit.
const braceBit = codeOf('{') - codeOf('[');
const isOpening = (byte: number): boolean => (byte | braceBit) === codeOf('{');
const isClosing = (byte: number): boolean => (byte | braceBit) === codeOf('}');

/**
 * Turns what `JSON.stringify(value)` writes into what `JSON.stringify(value, null, 2)` writes, and a line feed at the end,
 * all in UTF-8. Parsing a large project, and writing it again, takes several times as long.
 */
export function indentJson(json: Uint8Array): Uint8Array<ArrayBuffer> {
  let output = new Uint8Array(3 * json.length);
  let length = 0;
  let depth = 0;
  let isInString = false;

  const startLine = (position: number): void => {
    const start = length + 1 + 2 * depth;
    // Enough for the rest, up to the next line: nothing else has to look whether there is space.
    const needed = start + 2 * (json.length - position);
    if (needed > output.length) {
      const larger = new Uint8Array(2 * needed);
      larger.set(output);
      output = larger;
    }
    output[length] = lineFeed;
    while (++length < start) output[length] = space;
  };

  for (let position = 0; position < json.length; position++) {
    const byte = json[position]!;
    if (isInString) {
      output[length++] = byte;
      if (byte === backslash) output[length++] = json[++position]!;
      else if (byte === quote) isInString = false;
    } else if (isOpening(byte)) {
      output[length++] = byte;
      if (isClosing(json[position + 1]!)) output[length++] = json[++position]!;
      else {
        depth++;
        startLine(position);
      }
    } else if (isClosing(byte)) {
      depth--;
      startLine(position);
      output[length++] = byte;
    } else {
      output[length++] = byte;
      if (byte === comma) startLine(position);
      else if (byte === colon) output[length++] = space;
      else if (byte === quote) isInString = true;
    }
  }
  startLine(json.length);
  return output.subarray(0, length);
}
