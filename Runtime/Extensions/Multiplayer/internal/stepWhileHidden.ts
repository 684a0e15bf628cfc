import type { GamePage } from '@runtime/engine';

const stepsPerSecond = 30;

/**
 * Browsers give a hidden page no animation frames, and its timers fire once a second. Others play with what this player
 * owns, so a worker, whose timers go on, keeps the game running. Returns the function that ends this.
 */
export function stepWhileHidden(page: GamePage): () => void {
  const code = `setInterval(() => postMessage(0), ${1000 / stepsPerSecond});`;
  const url = URL.createObjectURL(new Blob([code], { type: 'text/javascript' }));
  const clock = new Worker(url);
  URL.revokeObjectURL(url);
  let lastTime = performance.now();
  clock.onmessage = () => {
    const now = performance.now();
    if (document.hidden) page.runFrame(now - lastTime, false);
    lastTime = now;
  };
  return () => clock.terminate();
}
