import { readShortAnswer } from './readShortAnswer';

interface ServerAnswer {
  result?: unknown;
  error?: { message?: unknown };
}

/** In milliseconds. */
const timeLimit = 20_000;

/** Asks a server of the network, by JSON-RPC. Null when there was no answer. */
export async function askServer(
  url: string,
  method: string,
  params: readonly unknown[],
): Promise<ServerAnswer | null> {
  try {
    const response = await fetch(url, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ jsonrpc: '2.0', id: 1, method, params }),
      signal: AbortSignal.timeout(timeLimit),
    });
    // Numbers of more than 15 digits would lose some.
    return await readShortAnswer(response, (text) =>
      text.replace(/([:[,]\s*)(\d{16,})(?=\s*[,}\]])/g, '$1"$2"'),
    );
  } catch {
    return null;
  }
}
