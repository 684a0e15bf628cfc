/** Runs a script file in the page. */
export function loadScript(url: string): Promise<void> {
  return new Promise((resolve, reject) => {
    if (typeof document === 'undefined' || !document.body)
      throw new Error('loadScript is only supported in a browser environment.');
    const script = document.createElement('script');
    script.type = 'text/javascript';
    script.src = url;
    // Load fires even when the script throws while it runs, so resolving proves that the file
    // arrived, not that its code succeeded.
    script.onload = () => resolve();
    script.onerror = reject;
    script.onabort = reject;
    document.body.append(script);
  });
}
