/** Why a provider gave no answer. The message is for the user. */
export class ProviderError extends Error {
  constructor(
    /** The assistant's chat has titles for some of them. */
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}
