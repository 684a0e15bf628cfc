/**
 * How values travel between the main process and a page, at both ends: JSON, with bytes and errors in it. The
 * keys that mark them begin with a zero character, which no data of people holds.
 */
const bytesKey = '\0bytes';
const errorKey = '\0error';

interface PlainError {
  name: string;
  message: string;
  code?: string;
}

/** What newer browsers have, and Node.js has in another form. */
interface Base64Bytes {
  toBase64?(): string;
}
interface Base64Constructor {
  fromBase64?(text: string): Uint8Array;
}

function toBase64(bytes: Uint8Array & Base64Bytes): string {
  if (typeof Buffer !== 'undefined')
    return Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('base64');
  if (bytes.toBase64) return bytes.toBase64();
  let binary = '';
  for (let start = 0; start < bytes.length; start += 0x8000)
    binary += String.fromCharCode(...bytes.subarray(start, start + 0x8000));
  return btoa(binary);
}

function fromBase64(text: string): Uint8Array {
  if (typeof Buffer !== 'undefined') return new Uint8Array(Buffer.from(text, 'base64'));
  const { fromBase64: decode } = Uint8Array as Base64Constructor;
  return decode ? decode(text) : Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
}

function replace(this: Record<string, unknown>, key: string, value: unknown): unknown {
  // A value with a form of its own for JSON, such as a Buffer, arrives here in that form.
  const original = this[key];
  if (original instanceof Uint8Array) return { [bytesKey]: toBase64(original) };
  if (original instanceof ArrayBuffer) return { [bytesKey]: toBase64(new Uint8Array(original)) };
  if (original instanceof Error) {
    const { name, message, code } = original as PlainError;
    return { [errorKey]: { name, message, code } };
  }
  return value;
}

function revive(_key: string, value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value;
  if (bytesKey in value) return fromBase64(value[bytesKey] as string);
  if (!(errorKey in value)) return value;
  const { name, message, code } = value[errorKey] as PlainError;
  return Object.assign(new Error(message), { name }, code !== undefined && { code });
}

export const encode = (value: unknown): string => JSON.stringify(value, replace);

/** Texts without bytes and errors, which are most, are read at full speed. */
export const decode = (text: string): unknown =>
  JSON.parse(text, text.includes('"\\u0000') ? revive : undefined);
