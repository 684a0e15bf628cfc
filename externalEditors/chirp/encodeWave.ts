/** Encodes a mono 16-bit WAV file. */
export function encodeWave(samples: Float32Array, sampleRate: number): Uint8Array<ArrayBuffer> {
  const headerSize = 44;
  const bytesPerSample = 2;
  const dataSize = samples.length * bytesPerSample;
  const view = new DataView(new ArrayBuffer(headerSize + dataSize));
  const writeText = (offset: number, text: string): void => {
    for (let index = 0; index < text.length; index++) view.setUint8(offset + index, text.charCodeAt(index));
  };
  writeText(0, 'RIFF');
  // Counts only what follows this field, so the first 8 bytes are left out. `true` asks for
  // little-endian order, which WAV requires and `DataView` doesn't use by default.
  view.setUint32(4, headerSize - 8 + dataSize, true);
  writeText(8, 'WAVEfmt ');
  view.setUint32(16, 16, true); // size of this part
  view.setUint16(20, 1, true); // plain samples
  view.setUint16(22, 1, true); // channels
  view.setUint32(24, sampleRate, true);
  // Bytes per second: 44,100 samples make 88,200.
  view.setUint32(28, sampleRate * bytesPerSample, true);
  view.setUint16(32, bytesPerSample, true);
  view.setUint16(34, bytesPerSample * 8, true);
  writeText(36, 'data');
  view.setUint32(40, dataSize, true);
  samples.forEach((sample, index) => {
    // Samples must be from -1 to 1, which become -32767 and 32767; `setInt16` would wrap larger
    // values around.
    view.setInt16(headerSize + index * bytesPerSample, Math.round(sample * 32_767), true);
  });
  return new Uint8Array(view.buffer);
}
