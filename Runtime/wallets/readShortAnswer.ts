/** In bytes. Platforms and networks tell wallets and games little at once. */
const mostBytes = 512 * 1024;

/** Reads JSON from a server that may be anybody's. Rejects once more has arrived than a page can take without a pause. */
export async function readShortAnswer({ body }: Response, revive = (text: string) => text) {
  const reader = body!.getReader();
  const decoder = new TextDecoder();
  let text = '';
  let size = 0;
  for (;;) {
    const { done, value } = await reader.read();
    if (done) return JSON.parse(revive(text + decoder.decode()));
    size += value.length;
    if (size > mostBytes) {
      void reader.cancel().catch(() => {});
      throw new Error('The answer is too large.');
    }
    text += decoder.decode(value, { stream: true });
  }
}
