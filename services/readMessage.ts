/** Undefined when the message isn't one of a client. */
export function readMessage(message: unknown): Record<string, unknown> | undefined {
  try {
    const read: unknown = JSON.parse(String(message));
    return typeof read === 'object' && read !== null ? (read as Record<string, unknown>) : undefined;
  } catch {
    return undefined;
  }
}
