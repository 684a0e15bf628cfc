import { serveScript } from './scriptWorker';

export interface Sandbox {
  port: MessagePort;
  /** Stops even a script that never yields. */
  close(): void;
}

const policy = "default-src 'none'; script-src 'unsafe-inline' 'unsafe-eval'; worker-src blob:";

const frameDocument = `<!doctype html>
<meta http-equiv="Content-Security-Policy" content="${policy}">
<script>
  onmessage = ({ source, data, ports }) => {
    if (source === parent) new Worker(URL.createObjectURL(new Blob([data], { type: 'text/javascript' }))).postMessage(null, ports);
  };
</script>`;

/**
 * A worker inside a sandboxed frame. The frame's opaque origin keeps it from the editor's storage, and the frame's
 * policy, which the worker inherits, from the network. A worker of the page itself would have both.
 */
export async function openSandbox(): Promise<Sandbox> {
  const frame = Object.assign(document.createElement('iframe'), { hidden: true, srcdoc: frameDocument });
  frame.sandbox.add('allow-scripts');
  const loaded = new Promise((resolve) => frame.addEventListener('load', resolve));
  document.body.append(frame);
  await loaded;
  const { port1, port2 } = new MessageChannel();
  frame.contentWindow?.postMessage(`onmessage = ({ ports }) => (${serveScript})(ports[0]);`, '*', [port2]);
  return {
    port: port1,
    close() {
      port1.close();
      frame.remove();
    },
  };
}
