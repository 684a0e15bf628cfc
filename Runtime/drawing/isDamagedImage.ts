const pngSignature = 0x89504e47;
const endOfPng = 0x49454e44;

const crcTable = Uint32Array.from({ length: 256 }, (_, byte) => {
  let crc = byte;
  for (let bit = 0; bit < 8; bit++) crc = (crc >>> 1) ^ (crc & 1 ? 0xedb88320 : 0);
  return crc;
});
function computeCrc(bytes: Uint8Array): number {
  let crc = 0xffffffff;
  for (let at = 0; at < bytes.length; at++) crc = crcTable[(crc ^ bytes[at]!) & 255]! ^ (crc >>> 8);
  return ~crc >>> 0;
}

function isDamagedPng(view: DataView): boolean {
  let at = 8;
  while (at + 12 <= view.byteLength) {
    const length = view.getUint32(at);
    const type = view.getUint32(at + 4);
    const end = at + 8 + length;
    if (end + 4 > view.byteLength) return true;
    // The names of chunks that can be ignored start with a small letter.
    const isNeeded = !((type >>> 24) & 0x20);
    if (isNeeded && view.getUint32(end) !== computeCrc(new Uint8Array(view.buffer, at + 4, length + 4)))
      return true;
    if (type === endOfPng) return false;
    at = end + 4;
  }
  return true;
}

function isCutJpeg(bytes: Uint8Array): boolean {
  for (let at = bytes.length - 2; at > 1; at--)
    if (bytes[at] === 0xff && bytes[at + 1] === 0xd9) return false;
  return true;
}

/**
 * Browsers report no error for an image whose start is sound: they draw what they could read of it, which can be nothing.
 */
export function isDamagedImage(file: ArrayBuffer): boolean {
  const view = new DataView(file);
  if (view.byteLength < 12) return true;
  if (view.getUint32(0) === pngSignature) return isDamagedPng(view);
  return view.getUint16(0) === 0xffd8 && isCutJpeg(new Uint8Array(file));
}
