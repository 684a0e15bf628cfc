import { t } from '@foundation/i18n';
import { getActiveWindow } from '@foundation/window/activeWindow';

/** Opens a blank window over the middle of the editor, during a click. Null when the browser blocks it. */
export function openBrowserPopup(name: string, width: number, height: number): Window | null {
  const left = window.screenX + (window.innerWidth - width) / 2;
  const top = window.screenY + (window.innerHeight - height) / 2;
  const features = `width=${width},height=${height},left=${left},top=${top}`;
  // Only the window that got the click may open a popup.
  const activeWindow = getActiveWindow();
  const popup = activeWindow.open('about:blank', name, features);
  if (!popup) return null;
  // Its page talks to its opener. Addressing the popup by name makes this page the opener, in place of a pop-out.
  if (activeWindow !== window) window.open('', name);
  try {
    showLoading(popup);
  } catch {
    // A window of that name was left open before a reload, and shows another site by now.
  }
  return popup;
}

function showLoading({ document }: Window): void {
  document.title = document.body.textContent = t('Loading...');
  document.body.style.cssText =
    'margin: 0; height: 100vh; display: grid; place-items: center; background: #000; color: #999; font-family: sans-serif';
}
