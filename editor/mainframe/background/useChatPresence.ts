import { optionalRequire } from '@foundation/optionalRequire';
import { useStoreValue } from '@foundation/Store';
import { useEffect } from 'react';
import type { Frame } from '../state/Frame';

const startTimestamp = Date.now();

/** Chat programs can show what somebody works on. The application only passes it on when it is set up for that. */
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
