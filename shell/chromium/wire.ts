/**
 * The IPC wire format, used at both ends: JSON, extended with bytes and errors. Their marker keys start with a null
 * character, which user data never contains.
 */
const bytesKey = '\0bytes';
const attachedBytesKey = '\0attachedBytes';
const errorKey = '\0error';

/** Smaller arrays are faster to inline in the JSON. */
const fewestAttachedBytes = 2 ** 15;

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

/** Blobs aren't held in the page's memory, so it can send any number of them at no cost. */
export type Attachment = Uint8Array<ArrayBuffer> | Blob;

/** Adds large bytes and blobs to the attachments, when the caller can send some. */
export function encode(value: unknown, attachments?: Attachment[]): string {
  let attachedLength = 0;
  const attach = (attachment: Attachment, length: number): Record<string, unknown> => {
    if (!attachments) throw new TypeError('A blob can only be sent with a call that is not waited for.');
    attachments.push(attachment);
    attachedLength += length;
    return { [attachedBytesKey]: [attachedLength - length, attachedLength] };
  };
  const encodeBytes = (bytes: Uint8Array<ArrayBuffer>): Record<string, unknown> =>
    attachments && bytes.length >= fewestAttachedBytes
      ? attach(bytes, bytes.length)
      : { [bytesKey]: toBase64(bytes) };
  return JSON.stringify(value, function replace(this: Record<string, unknown>, key, value: unknown) {
    // A value with its own `toJSON`, such as a Buffer, arrives here already converted.
    const original = this[key];
    if (original instanceof Uint8Array) return encodeBytes(original as Uint8Array<ArrayBuffer>);
    if (original instanceof ArrayBuffer) return encodeBytes(new Uint8Array(original));
    if (original instanceof Blob) return attach(original, original.size);
    if (original instanceof Error) {
      const { name, message, code } = original as PlainError;
      return { [errorKey]: { name, message, code } };
    }
    return value;
  });
}

/** Fast path: most messages have no bytes or errors. */
export function decode(text: string, attached?: Uint8Array): unknown {
  const revive = (_key: string, value: unknown): unknown => {
    if (typeof value !== 'object' || value === null) return value;
    if (bytesKey in value) return fromBase64(value[bytesKey] as string);
    if (attachedBytesKey in value)
      return attached?.subarray(...(value[attachedBytesKey] as [number, number]));
    if (!(errorKey in value)) return value;
    const { name, message, code } = value[errorKey] as PlainError;
    return Object.assign(new Error(message), { name }, code !== undefined && { code });
  };
  return JSON.parse(text, text.includes('"\\u0000') ? revive : undefined);
}

/** The JSON, then its attachments after the first line feed: the JSON contains none. */
export const joinAttachments = (text: string, attachments: Attachment[]): Blob =>
  new Blob([text, '\n', ...attachments]);

export function decodeWithAttachments(body: Uint8Array): unknown {
  const end = body.indexOf(0x0a);
  const text = end < 0 ? body : body.subarray(0, end);
  return decode(new TextDecoder().decode(text), end < 0 ? undefined : body.subarray(end + 1));
}
