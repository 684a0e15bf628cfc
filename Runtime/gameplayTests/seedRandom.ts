/** Seeds `Math.random`, so that each run of a test is the same. Returns a function that restores it. */
export function seedRandom(seed = 1): () => void {
  const { random } = Math;
  let state = seed;
  Math.random = () => {
    // A small generator that is good enough for games.
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
  return () => {
    Math.random = random;
  };
}
