/** For pages without a bridge, in their own world: `window.open` opens nothing, and the watcher hears of it. */
export function refuseWindows(): void {
  window.open = (url = '', frameName = '') => {
    const detail = JSON.stringify({ url: url && new URL(url, document.baseURI).href, frameName });
    if (url) window.dispatchEvent(new CustomEvent('desktop-shell-open', { detail }));
    return null;
  };
}
