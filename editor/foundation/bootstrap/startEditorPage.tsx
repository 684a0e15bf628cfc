import type { ReactElement } from 'react';
import { createRoot } from 'react-dom/client';
import { Bootstrapper } from './Bootstrapper';
import { markStartupTime } from './startupTimes';

export interface AppRoot {
  /** Gives the whole editor of the variant. */
  create(): ReactElement;
}

/** How each variant's root is loaded: only the one that runs is. */
export interface AppRootLoaders {
  desktop(): Promise<AppRoot>;
  web(): Promise<AppRoot>;
}

export function startEditorPage(loaders: AppRootLoaders): void {
  const container = document.getElementById('root');
  if (!container) {
    console.error('No root element is defined in the bootstrap page.');
    return;
  }
  markStartupTime('rootRenderCall');
  createRoot(container).render(<Bootstrapper loadAppRoot={loaders.web} />);
}
