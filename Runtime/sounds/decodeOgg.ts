import { OggVorbisDecoder } from '@wasm-audio-decoders/ogg-vorbis';

/** For Safari before 18.4, which plays no Ogg files. */
export async function decodeOgg(bytes: ArrayBuffer, context: BaseAudioContext): Promise<AudioBuffer> {
  const decoder = new OggVorbisDecoder();
  await decoder.ready;
  try {
    const { channelData, samplesDecoded, sampleRate } = await decoder.decodeFile(new Uint8Array(bytes));
    const buffer = context.createBuffer(channelData.length, samplesDecoded, sampleRate);
    for (const [channel, samples] of channelData.entries()) buffer.getChannelData(channel).set(samples);
    return buffer;
  } finally {
    decoder.free();
  }
}
