import { isDesktop } from '@foundation/optionalRequire';
import { useEffect } from 'react';
import { autoSaveProject } from '../project/saveProject';
import type { Frame } from '../state/Frame';

/** Browsers end tabs in the background without a word, on phones and tablets above all. */
export function useAutoSaveWhenHidden(frame: Frame): void {
  useEffect(() => {
    if (isDesktop) return;
    const onVisibilityChange = () => {
      if (document.hidden)
        autoSaveProject(frame).catch((error) => console.error('Error while auto-saving the project:', error));
    };
    document.addEventListener('visibilitychange', onVisibilityChange);
    return () => document.removeEventListener('visibilitychange', onVisibilityChange);
  }, [frame]);
}
