import { sampleRate } from './synthesize';

let context: AudioContext | undefined;
let playing: AudioBufferSourceNode | undefined;

/** Plays samples from the start, stopping what is playing. */
export function play(samples: Float32Array<ArrayBuffer>): void {
  context ??= new AudioContext();
  // Browsers block audio until the first user gesture.
  void context.resume();
  playing?.stop();
  const buffer = context.createBuffer(1, samples.length, sampleRate);
  buffer.copyToChannel(samples, 0);
  playing = new AudioBufferSourceNode(context, { buffer });
  playing.connect(context.destination);
  playing.start();
}
