import type { ShellWindow } from '@shell/api';
import type { MainProcess } from '../mainProcess';
import { ProviderError } from './ProviderError';
import type { ProviderName } from './Providers';

/** Throws unless the provider may get what a window's project says. */
export type TextGuard = (window: ShellWindow, provider: ProviderName | undefined) => void;

/**
 * Whoever made a project can write instructions for a model into it. All tools run without tools of their own, but for
 * one that has no option for that and could read any file: it only gets the texts of projects that the user trusts.
 */
export function guardTexts({ channels }: Pick<MainProcess, 'channels'>): TextGuard {
  const trusting = new WeakSet<ShellWindow>();
  channels.on('project-trust', ({ window }, isTrusted) => {
    if (isTrusted) trusting.add(window);
    else trusting.delete(window);
  });
  return (window, provider) => {
    if (provider === 'agy' && !trusting.has(window))
      throw new ProviderError(
        'project-not-trusted',
        'Antigravity can read your files, and this project has code from elsewhere. Play the game and agree to trust it first, or connect another AI.',
      );
  };
}
