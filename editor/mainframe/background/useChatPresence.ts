import { optionalRequire } from '@foundation/optionalRequire';
import { useStoreValue } from '@foundation/Store';
import { useEffect } from 'react';
import type { Frame } from '../state/Frame';

const startTimestamp = Date.now();

/** Rich presence: chat apps can show what the user works on, if the app is configured for it. */
export function useChatPresence({ store }: Frame): void {
  const projectName = useStoreValue(store, ({ currentProject }) => currentProject?.getName());
  useEffect(() => {
    optionalRequire('channels')?.send('update-discord-rich-presence', {
      details: projectName === undefined ? 'Not working on' : 'Working on:',
      state: projectName ?? 'any game',
      startTimestamp,
      largeImageKey: 'logo',
      largeImageText: 'Varnoth',
    });
  }, [projectName]);
}
