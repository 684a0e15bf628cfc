/** Every Node.js process of a watched program loads this first. It notes whom the process connects to. */
import { appendFileSync } from 'node:fs';
import net from 'node:net';

const log = process.env['KELVARO_CONNECTIONS_LOG'] ?? '';
const { connect } = net.Socket.prototype;

/**
 * @this {net.Socket}
 * @param {...any} args
 */
function recordAndConnect(...args) {
  // Node.js itself passes an array.
  const [target, host] = Array.isArray(args[0]) ? args[0] : args;
  const isLocalSocket = typeof target === 'object' ? target.path : Number.isNaN(Number(target));
  const options = typeof target === 'object' ? target : { port: target, host };
  if (!isLocalSocket) appendFileSync(log, `${options.host || 'localhost'}:${options.port}\n`);
  return Reflect.apply(connect, this, args);
}
net.Socket.prototype.connect = recordAndConnect;
