import type { WebSocket } from 'ws';

/** A message that can't be answered ends the connection that it came from, and nothing else. */
export function onMessage(socket: WebSocket, answer: (message: Record<string, unknown>) => void): void {
  socket.on('message', (message) => {
    const read = readMessage(message);
    if (!read) return;
    try {
      answer(read);
    } catch (error) {
      console.error('A message over a WebSocket failed:', error);
      socket.terminate();
    }
  });
}

/** Undefined when the message isn't one of a client. */
function readMessage(message: unknown): Record<string, unknown> | undefined {
  try {
    const read: unknown = JSON.parse(String(message));
    return typeof read === 'object' && read !== null ? (read as Record<string, unknown>) : undefined;
  } catch {
    return undefined;
  }
}
