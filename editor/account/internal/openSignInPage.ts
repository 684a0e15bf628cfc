import { t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { EditorWindow } from '@foundation/window/EditorWindow';

interface SignInPage {
  show(url: string): void;
  close(): void;
}

const width = 400;
const height = 600;

/** The desktop shows the page in the system's browser, where the user may be signed in already; a browser in a pop-up. */
export function openSignInPage(): SignInPage {
  if (isDesktop) return { show: (url) => EditorWindow.openExternalURL(url), close() {} };
  const left = window.screenX + window.innerWidth / 2 - width / 2;
  const top = window.screenY + window.innerHeight / 2 - height / 2;
  const popup = window.open(
    'about:blank',
    '_blank',
    `width=${width},height=${height},left=${left},top=${top}`,
  );
  if (!popup) throw new Error('Popup could not be found.');
  popup.document.body.textContent = t('Loading');
  return {
    show(url) {
      popup.location.href = url;
    },
    close: () => popup.close(),
  };
}
