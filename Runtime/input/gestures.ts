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

/** Gives a field the focus. Phones only show their keyboard for that at the end of a touch. */
export function focusField(field: HTMLElement): void {
  let hadFocus = true;
  tryUntilGranted(field, async (gesture) => {
    // The start of a touch on the game takes the focus away: what counts is who had it before.
    if (gesture && gesture.type !== 'touchend') hadFocus = document.activeElement === field;
    const isEarly = gesture?.type === 'touchstart';
    if (hadFocus && !isEarly) field.focus({ preventScroll: true });
    if (!gesture || isEarly) throw new Error('The keyboard may be hidden');
  });
}
