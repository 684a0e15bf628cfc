import { readResponse } from '@foundation/files/readResponse';
import {
  ADTS,
  AudioSampleSink,
  BlobSource,
  FLAC,
  Input,
  MATROSKA,
  MP3,
  MP4,
  OGG,
  QTFF,
  WAVE,
  WEBM,
} from 'mediabunny';
import { Peaks } from './Peaks';

const formats = [ADTS, FLAC, MATROSKA, MP3, MP4, OGG, QTFF, WAVE, WEBM];

export interface SoundFile {
  url: string;
  credentials: RequestCredentials;
}

/** Answers with the peaks of a sound. It is decoded in parts: a small file can hold hours of silence. */
self.onmessage = async ({ data: { url, credentials } }: MessageEvent<SoundFile>) => {
  const file = await readResponse(await fetch(url, { credentials }));
  const track = await new Input({ source: new BlobSource(file), formats }).getPrimaryAudioTrack();
  if (!track) return;
  const peaks = new Peaks();
  for await (const part of new AudioSampleSink(track).samples()) {
    const values = new Float32Array(part.numberOfFrames * part.numberOfChannels);
    await part.copyTo(values, { planeIndex: 0, format: 'f32' });
    part.close();
    peaks.add(values);
  }
  self.postMessage(peaks.get());
};
