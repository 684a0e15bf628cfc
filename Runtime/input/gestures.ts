/** Rejects, or stays pending, while the browser refuses. */
type Attempt = (gesture: Event | null) => Promise<unknown>;

const refused = new Map<object, Attempt>();

/**
 * For all that browsers only grant to a gesture of the player: sound, the full screen, the mouse, a keyboard on the
 * screen. Tries at once, and again in the handlers of touches, clicks and keys, because events run later than those, and
 * that is too late for Safari. There is one attempt for each owner.
 */
export function tryUntilGranted(owner: object, attempt: Attempt, gesture: Event | null = null): void {
  refused.set(owner, attempt);
  attempt(gesture).then(
    () => {
      if (refused.get(owner) === attempt) refused.delete(owner);
    },
    () => {},
  );
}
export function stopTrying(owner: object): void {
  refused.delete(owner);
}
export const isTrying = (owner: object): boolean => refused.has(owner);

/** Called in the handler of each gesture. */
export function tryAgain(gesture: Event): void {
  for (const [owner, attempt] of [...refused]) tryUntilGranted(owner, attempt, gesture);
}
