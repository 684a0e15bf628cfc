/** What closes the questions of each window. */
export const openQuestions = new Set<() => void>();

/** Answers all open questions with "no", as another question does that takes their place. */
export function giveUpQuestions(): void {
  for (const close of [...openQuestions]) close();
}
