/** Briefly switching to another window isn't worth a notice. */
const shortestStallMs = 1500;

/** Measures how long the page was hidden without any progress from the game. */
export function createHiddenStallTracker(isHidden: boolean) {
  let lastProgressAt = Date.now();
  let hiddenSince = isHidden ? lastProgressAt : null;
  let counted = 0;
  const getCurrentStall = () =>
    hiddenSince === null ? 0 : Math.max(0, Date.now() - Math.max(hiddenSince, lastProgressAt));

  return {
    onProgress(): void {
      lastProgressAt = Date.now();
    },
    onHidden(): void {
      hiddenSince = Date.now();
    },
    /** Returns the stall that ends, or 0 when it was too short to count. */
    onVisible(): number {
      const stall = getCurrentStall();
      hiddenSince = null;
      if (stall <= shortestStallMs) return 0;
      counted += stall;
      return stall;
    },
    getTotal: (): number => counted + getCurrentStall(),
  };
}
