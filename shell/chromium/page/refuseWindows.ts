/** For pages without a bridge, in their main world: `window.open` opens nothing, and the watcher is notified of it. */
export function refuseWindows(): void {
  window.open = (url = '', frameName = '') => {
    const detail = JSON.stringify({ url: url && new URL(url, document.baseURI).href, frameName });
    if (url) window.dispatchEvent(new CustomEvent('desktop-shell-open', { detail }));
    return null;
  };
}
