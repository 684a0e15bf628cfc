import { sampleRate } from './synthesize';

let context: AudioContext | undefined;
let playing: AudioBufferSourceNode | undefined;

/** Plays samples from their beginning; what is heard at the moment stops. */
export function play(samples: Float32Array<ArrayBuffer>): void {
  context ??= new AudioContext();
  // Browsers keep sounds back until somebody has clicked or typed.
  void context.resume();
  playing?.stop();
  const buffer = context.createBuffer(1, samples.length, sampleRate);
  buffer.copyToChannel(samples, 0);
  playing = new AudioBufferSourceNode(context, { buffer });
  playing.connect(context.destination);
  playing.start();
}
