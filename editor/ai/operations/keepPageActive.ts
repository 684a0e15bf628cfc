/** Browsers throttle hidden pages, but not those that play a sound. This one can't be heard. */
let context: AudioContext | undefined;
let oscillator: OscillatorNode | undefined;

export async function keepPageActive(): Promise<void> {
  if (oscillator || !globalThis.AudioContext) return;
  try {
    context ??= new AudioContext();
    const gain = new GainNode(context, { gain: 0.001 });
    oscillator = new OscillatorNode(context, { frequency: 40 });
    oscillator.connect(gain).connect(context.destination);
    oscillator.start();
    if (context.state === 'suspended') await context.resume();
  } catch (error) {
    console.warn('Could not keep the page active: it will be slow in the background.', error);
  }
}

export function letPageSleep(): void {
  oscillator?.stop();
  oscillator?.disconnect();
  oscillator = undefined;
}
