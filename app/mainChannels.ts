/** The main process's end of the IPC channel table. */
import type { ChannelEvent, Channels, WebContents } from '@shell/api';
import {
  type ChannelArguments,
  type ChannelReply,
  type ChannelsOfKind,
  channels,
  type PageKind,
  type PageServices,
} from './channels';

/** The shell's channels, typed by the table. */
export interface MainChannels {
  handle<Name extends ChannelsOfKind<'request'>>(
    channel: Name,
    handler: (
      event: ChannelEvent,
      ...args: ChannelArguments<Name>
    ) => ChannelReply<Name> | Promise<ChannelReply<Name>>,
  ): void;
  handleSync<Name extends ChannelsOfKind<'sync request'>>(
    channel: Name,
    handler: (
      event: ChannelEvent,
      ...args: ChannelArguments<Name>
    ) => ChannelReply<Name> | Promise<ChannelReply<Name>>,
  ): void;
  /** Listens to messages; returns an unsubscribe function. */
  on<Name extends ChannelsOfKind<'message'>>(
    channel: Name,
    listener: (event: ChannelEvent, ...args: ChannelArguments<Name>) => void,
  ): () => void;
  provide<Name extends keyof PageServices>(service: Name, functions: ServiceFunctions<Name>): void;
}

/**
 * The functions of a service as the main process implements them: they get the calling page, and may return promises.
 */
export type ServiceFunctions<Name extends keyof PageServices> = {
  [Function in keyof PageServices[Name]]: PageServices[Name][Function] extends (
    ...args: infer Arguments
  ) => infer Reply
    ? (event: ChannelEvent, ...args: Arguments) => Reply | Promise<Reply>
    : never;
};

export const typeChannels = (channels: Channels): MainChannels => channels;

/** Sends an event to a page; nothing happens when the page is gone. */
export function sendEvent<Name extends ChannelsOfKind<'event'>>(
  page: WebContents,
  channel: Name,
  ...args: ChannelArguments<Name>
): void {
  if (!page.isDestroyed()) page.send(channel, ...args);
}

/**
 * Calls back whenever the page begins to load again, shows another one, or has crashed: what it had begun never ends then.
 * Returns an unsubscribe function.
 */
export function onPageGone(page: WebContents, listener: () => void): () => void {
  const stops = [
    page.on('crashed', listener),
    page.on('did-start-navigation', ({ isMainFrame, isSameDocument }) => {
      if (isMainFrame && !isSameDocument) listener();
    }),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}

/** The channels that a kind of page is granted. */
export const channelsOf = (page: PageKind): string[] =>
  Object.entries(channels)
    .filter(([, { pages }]) => pages.includes(page))
    .map(([name]) => name);
