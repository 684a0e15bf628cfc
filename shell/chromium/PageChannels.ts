import type { ChannelEvent, ChannelHandler, Channels, PageService } from '../api';

type Handler = (event: ChannelEvent, ...args: unknown[]) => unknown;

/** A call from a page: a request or message on a channel, or a function of a service. */
export interface PageCall {
  channel?: string;
  service?: string;
  name?: string;
  args: unknown[];
}

/** The IPC handlers of the main process. Access is checked before they are called. */
export class PageChannels implements Channels {
  private readonly handlers = new Map<string, Handler>();
  private readonly listeners = new Map<string, Set<Handler>>();
  private readonly services = new Map<string, PageService>();

  handle(channel: string, handler: ChannelHandler): void {
    this.handlers.set(channel, handler as Handler);
  }

  handleSync(channel: string, handler: ChannelHandler): void {
    this.handle(channel, handler);
  }

  on(channel: string, listener: ChannelHandler): () => void {
    const listeners = this.listeners.get(channel) ?? new Set();
    this.listeners.set(channel, listeners.add(listener as Handler));
    return () => listeners.delete(listener as Handler);
  }

  provide(service: string, functions: PageService): void {
    this.services.set(service, functions);
  }

  getFunctionNames(service: string): string[] {
    return Object.keys(this.services.get(service) ?? {});
  }

  answer(event: ChannelEvent, { channel, service, name = '', args }: PageCall): unknown {
    if (service !== undefined) {
      const functions = this.services.get(service);
      if (!functions || !Object.hasOwn(functions, name)) throw new Error(`There is no ${service}.${name}.`);
      return (functions[name] as Handler)(event, ...args);
    }
    const handler = this.handlers.get(channel!);
    if (!handler) throw new Error(`Nobody answers "${channel}".`);
    return handler(event, ...args);
  }

  /** Listeners run in their order, each up to its first await. */
  async receive(event: ChannelEvent, channel: string, args: unknown[]): Promise<void> {
    const listeners = [...(this.listeners.get(channel) ?? [])];
    await Promise.all(listeners.map(async (listener) => listener(event, ...args)));
  }
}
