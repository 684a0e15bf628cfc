import { readResponseBytes } from '@foundation/files/readResponse';

const svgType = 'image/svg+xml';
const maxBase64Length = 102400;

/** Resolves to a data URL. Icons are stored in the project, so only small SVG files are accepted. */
export async function downloadIcon(url: string): Promise<string> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`The server answered with the status ${response.status}.`);
  const bytes = new Uint8Array(await readResponseBytes(response));
  const base64 = btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''));
  if (base64.length > maxBase64Length)
    throw new Error(`Icon is too big (size after base64 conversion: ${base64.length})`);
  const contentType = response.headers.get('content-type')?.toLowerCase() ?? '';
  if (contentType !== svgType)
    throw new Error(`Wrong content type. Got: "${contentType}", expected "${svgType}"`);
  return `data:${contentType};base64,${base64}`;
}
