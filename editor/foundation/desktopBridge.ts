/**
 * The page's end of the IPC bridge to the main process; null in the web variant.
 *
 * Service functions are synchronous and block the page (2 ms a call, whatever the payload); the same
 * functions under `promises` don't. To write hundreds of files, batch the operations with `fs.promises.apply`.
 */
import type { ChannelArguments, ChannelReply, ChannelsOfKind, PageServices, SystemInfo } from '@app/channels';
import { makePathFunctions } from './pathFunctions';

export type Service<Functions> = Functions & {
  promises: {
    [Name in keyof Functions]: Functions[Name] extends (...args: infer Arguments) => infer Reply
      ? (...args: Arguments) => Promise<Reply>
      : never;
  };
};

/** The IPC channels of the main process, as `app/channels.ts` lists them. */
export interface PageChannels {
  invoke<Name extends ChannelsOfKind<'request'>>(
    channel: Name,
    ...args: ChannelArguments<Name>
  ): Promise<ChannelReply<Name>>;
  sendSync<Name extends ChannelsOfKind<'sync request'>>(
    channel: Name,
    ...args: ChannelArguments<Name>
  ): ChannelReply<Name>;
  send<Name extends ChannelsOfKind<'message'>>(channel: Name, ...args: ChannelArguments<Name>): void;
  /** Listens to an event; returns an unsubscribe function. */
  on<Name extends ChannelsOfKind<'event'>>(
    channel: Name,
    listener: (...args: ChannelArguments<Name>) => void,
  ): () => void;
  /** Ends every subscription of an event. */
  removeAllListeners(channel: ChannelsOfKind<'event'>): void;
}

type Services = { [Name in keyof PageServices]: Service<PageServices[Name]> };

declare global {
  /** The shell injects it into pages that were granted a bridge. */
  var desktopShell: (PageChannels & { services: Services; getFileUrl(path: string): string }) | undefined;
}

/** What the page can reach by name in the desktop variant. */
export interface DesktopModules extends Services {
  channels: PageChannels;
  path: ReturnType<typeof makePathFunctions>;
  /** Constant for the lifetime of the page. */
  info: SystemInfo;
}

function connectModules({ services, ...channels }: NonNullable<typeof desktopShell>): DesktopModules {
  const info = services.system.getInfo();
  return { ...services, channels, info, path: makePathFunctions(info.platform, info.workingFolder) };
}

export const desktopModules: DesktopModules | null = globalThis.desktopShell
  ? connectModules(globalThis.desktopShell)
  : null;

/** The URL under which the page can show a local file, as an image, a sound or a text. */
export const getFileUrl = (path: string): string => globalThis.desktopShell?.getFileUrl(path) ?? path;
