import type { DebuggerServerAddress } from '@app/channels';
import { BasePreviewDebuggerServer } from '@editor/preview/BasePreviewDebuggerServer';
import type { DebuggerId, PreviewDebuggerMessage } from '@editor/preview/PreviewDebuggerServer';
import { optionalRequire } from '@foundation/optionalRequire';

/** In milliseconds. */
const startTimeout = 5000;

/** Previews in their own windows talk through a server in the main process, as JSON strings. */
class LocalPreviewDebuggerServer extends BasePreviewDebuggerServer {
  private address: DebuggerServerAddress | null = null;
  private starting: Promise<void> | null = null;

  /** Null until the server has started once. */
  getServerAddress = (): DebuggerServerAddress | null => this.address;

  /** Asks a running server for its address again: the computer may have changed networks. */
  startServer(): Promise<void> {
    this.starting ??= this.start().finally(() => {
      this.starting = null;
    });
    return this.starting;
  }

  private async start(): Promise<void> {
    const channels = optionalRequire('channels');
    if (!channels) throw new Error('The debugger server is only there in the desktop application.');
    this.listenToWindows();
    for (const event of [
      'debugger-send-message-done',
      'debugger-error-received',
      'debugger-connection-closed',
      'debugger-connection-opened',
      'debugger-connection-errored',
      'debugger-start-server-done',
      'debugger-message-received',
    ] as const)
      channels.removeAllListeners(event);
    if (this.state !== 'started') {
      this.address = null;
      this.setState('starting');
    }

    await new Promise<void>((resolve, reject) => {
      const timer = setTimeout(() => {
        if (this.state === 'starting') this.setState('stopped');
        reject(new Error('Debugger server not started or errored after 5s - aborting.'));
      }, startTimeout);
      channels.on('debugger-error-received', (error) => {
        clearTimeout(timer);
        this.setState('stopped');
        reject(error);
        this.tell('onErrorReceived', error);
      });
      channels.on('debugger-start-server-done', ({ address }) => {
        clearTimeout(timer);
        console.info('Local preview debugger started');
        this.address = address;
        this.setState('started');
        resolve();
      });
      channels.on('debugger-connection-opened', ({ id }) => this.addPreview(id));
      channels.on('debugger-connection-closed', ({ id }) => this.removePreview(id));
      channels.on('debugger-connection-errored', (failure) => this.tell('onConnectionErrored', failure));
      channels.on('debugger-message-received', ({ id, message }) =>
        this.handleText(id, message, 'Error while parsing message received from debugger client:'),
      );
      channels.send('debugger-start-server');
    });
  }

  protected sendToPreview(id: DebuggerId, message: PreviewDebuggerMessage): void {
    if (this.state === 'started')
      optionalRequire('channels')!.send('debugger-send-message', { id, message: JSON.stringify(message) });
    else console.error('Cannot send message when debugger server is not started.');
  }

  /** Stops the server, so that the next project's previews get another token. No game knows that of one that starts. */
  protected disconnectPreviews(): void {
    if (this.state !== 'started') return;
    optionalRequire('channels')!.send('debugger-close-all-connections');
    this.address = null;
    this.setState('stopped');
  }
}

/** The one of this window. */
export const localPreviewDebuggerServer = new LocalPreviewDebuggerServer();
