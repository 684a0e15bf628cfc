/** Makes the next answer from a path late: the service has given it, and meanwhile something else is done to the end. */
export function beforeNextAnswer(path: string, act: () => Promise<unknown>): void {
  const { fetch } = globalThis;
  globalThis.fetch = async (...request) => {
    const response = await fetch(...request);
    if (String(request[0]).includes(path)) {
      globalThis.fetch = fetch;
      await act();
    }
    return response;
  };
}
