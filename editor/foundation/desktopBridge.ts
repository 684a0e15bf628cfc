/**
 * The page's end of the bridge to the main process. All of it is null in the web variant.
 *
 * A service's functions stand still until they have run (2 ms a call, however much it carries); the same
 * functions under `promises` don't. Whoever has hundreds of files to write collects the operations and hands
 * them to `fs.promises.apply` in one go.
 */
import type { ChannelArguments, ChannelReply, ChannelsOfKind, PageServices, SystemInfo } from '@app/channels';
import * as pathFunctions from 'pathe';

export type Service<Functions> = Functions & {
  promises: {
    [Name in keyof Functions]: Functions[Name] extends (...args: infer Arguments) => infer Reply
      ? (...args: Arguments) => Promise<Reply>
      : never;
  };
};

/** The channels of the main process, as `app/channels.ts` lists them. */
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
  /** Listens to an event; the answer ends the subscription. */
  on<Name extends ChannelsOfKind<'event'>>(
    channel: Name,
    listener: (...args: ChannelArguments<Name>) => void,
  ): () => void;
  /** Ends every subscription of an event. */
  removeAllListeners(channel: ChannelsOfKind<'event'>): void;
}

type Services = { [Name in keyof PageServices]: Service<PageServices[Name]> };

declare global {
  /** The shell puts it into pages that were granted a bridge. */
  var desktopShell: (PageChannels & { services: Services; getFileUrl(path: string): string }) | undefined;
}

/** What the page can reach by name in the desktop variant. */
export interface DesktopModules extends Services {
  channels: PageChannels;
  /** Node.js's functions. Paths come out with "/" on every system. */
  path: typeof pathFunctions;
  /** What stays the same as long as the page lives. */
  info: SystemInfo;
}

function connectModules({ services, ...channels }: NonNullable<typeof desktopShell>): DesktopModules {
  const info = services.system.getInfo();
  const resolve = (...parts: string[]): string => pathFunctions.resolve(info.workingFolder, ...parts);
  return { ...services, channels, info, path: { ...pathFunctions, resolve } };
}

export const desktopModules: DesktopModules | null = globalThis.desktopShell
  ? connectModules(globalThis.desktopShell)
  : null;

/** The address under which the page can show a local file, as a picture, a sound or a text. */
export const getFileUrl = (path: string): string => globalThis.desktopShell?.getFileUrl(path) ?? path;
