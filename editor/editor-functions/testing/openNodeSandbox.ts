import { MessageChannel, Worker } from 'node:worker_threads';
import type { Sandbox } from '../scripts/openSandbox';
import { serveScript } from '../scripts/scriptWorker';

/** Runs the real worker code in a thread of Node.js. It isolates nothing: that is tested in a browser. */
export async function openSandbox(): Promise<Sandbox> {
  const { port1, port2 } = new MessageChannel();
  const source = `const thread = process;
    globalThis.addEventListener = (_type, listener) =>
      thread.on('uncaughtException', (error) => listener({ error, preventDefault() {} }));
    (${serveScript})(require('node:worker_threads').workerData);`;
  const worker = new Worker(source, { eval: true, workerData: port2, transferList: [port2] });
  return { port: port1 as unknown as MessagePort, close: () => void worker.terminate() };
}
