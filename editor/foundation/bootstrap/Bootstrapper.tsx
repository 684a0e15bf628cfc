/*
 * Shows the editor once its parts have loaded, or a message with a button that reloads the page if
 * that fails. The core library and the window's arguments load side by side, then the editor's
 * code, whose root is created with the authentication made at the first render. A failure at any
 * of these steps ends in the same handler, which sets the message and opens an error box.
 */
import { type CSSProperties, type ReactElement, useEffect, useState } from 'react';
import { t } from '../i18n';
import { loadAllWhenIdle } from '../loadLater';
import { showErrorBox } from '../messageBoxes';
import { isDesktop } from '../optionalRequire';
import { ProductConfig } from '../ProductConfig';
import { usageAnalytics } from '../services/usageAnalytics';
import { EditorWindow } from '../window/EditorWindow';
import { loadCoreLibrary } from './loadCoreLibrary';
import { markStartupTime } from './startupTimes';

export interface AppRoot<Authentication> {
  /** Returns the whole editor of the variant. */
  create(authentication: Authentication): ReactElement;
}

const messageStyle: CSSProperties = {
  position: 'absolute',
  top: 'calc(50% + 80px)',
  left: 15,
  right: 15,
  textAlign: 'center',
  font: '20px sans-serif',
  // Readable on light and dark backgrounds.
  color: '#777',
  animation: 'text-focus-in 0.5s cubic-bezier(0.215, 0.610, 0.355, 1.000) both',
};

const buttonStyle: CSSProperties = { font: '14px sans-serif', padding: '8px 16px' };

const getLoadErrorMessage = (): string => {
  const advice = isDesktop
    ? t('Please restart the application or reinstall the latest version if the problem persists.')
    : t('Please check your internet connectivity, close the tab and reopen it.');
  return `${t('Unable to load {productName}.', { productName: ProductConfig.productName })} ${advice}`;
};

/** The root of the page: shows the editor as soon as the core library and the editor's code have loaded. */
export function Bootstrapper<Authentication>({
  createAuthentication,
  loadAppRoot,
}: {
  createAuthentication: () => Authentication;
  loadAppRoot: () => Promise<AppRoot<Authentication>>;
}) {
  // React calls the function itself, for the first render. The result stays the same through later
  // ones, so it doesn't set off the loading effect again.
  const [authentication] = useState(createAuthentication);
  const [app, setApp] = useState<ReactElement | null>(null);
  const [loadingMessage, setLoadingMessage] = useState('');

  // Runs again when a dependency changes, so `loadAppRoot` must stay the same function: one made
  // anew at each render of the parent would start the loading again.
  useEffect(() => {
    usageAnalytics.start();
    markStartupTime('bootstrapperComponentDidMount');
    // An effect may return only a cleanup function, not a promise, so the asynchronous part is a
    // function of its own.
    const load = async () => {
      await Promise.all([loadCoreLibrary(), EditorWindow.loadArguments()]);
      usageAnalytics.coreLibraryLoaded();
      // Editor code uses the core library as soon as it runs.
      const root = await loadAppRoot();
      setApp(root.create(authentication));
    };
    load().catch((error) => {
      const message = getLoadErrorMessage();
      setLoadingMessage(message);
      showErrorBox({ message, rawError: error, errorId: 'editor-load-error' });
    });
  }, [authentication, loadAppRoot]);

  useEffect(() => {
    // Commands and agents show no screens.
    if (app && !EditorWindow.isHidden()) void loadAllWhenIdle();
  }, [app]);

  return (
    <>
      {app}
      {loadingMessage && (
        <div style={messageStyle}>
          <p>{loadingMessage}</p>
          <button type="button" style={buttonStyle} onClick={() => window.location.reload()}>
            {t('Try again')}
          </button>
        </div>
      )}
    </>
  );
}
