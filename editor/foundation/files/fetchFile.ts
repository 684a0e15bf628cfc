/** In milliseconds. A slow download may take as long as it needs, but not stand still. */
const longestSilence = 60_000;
/** How often data has arrived, for any file: browsers load a few at a time, and the others wait for their turn. */
let arrivals = 0;

/** Fetches a file. The request, or the reading of its response, fails once nothing more of it arrives. */
export async function fetchFile(url: string, init?: RequestInit): Promise<Response> {
  const controller = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const waitForSign = () => {
    clearTimeout(timer);
    const known = arrivals;
    timer = setTimeout(() => {
      if (arrivals !== known) waitForSign();
      else controller.abort(new DOMException('The download stands still.', 'TimeoutError'));
    }, longestSilence);
  };
  waitForSign();
  try {
    const signal = init?.signal ? AbortSignal.any([init.signal, controller.signal]) : controller.signal;
    const response = await fetch(url, { ...init, signal });
    const watcher = new TransformStream<Uint8Array, Uint8Array>({
      transform(chunk, controller) {
        arrivals++;
        waitForSign();
        controller.enqueue(chunk);
      },
      flush: () => clearTimeout(timer),
    });
    return new Response(response.body?.pipeThrough(watcher), response);
  } catch (error) {
    clearTimeout(timer);
    throw error;
  }
}
