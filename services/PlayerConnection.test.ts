/*
 * Checks that a player whose socket answers pings but never drains is cut off before unread text
 * fills the memory.
 */
import { EventEmitter } from 'node:events';
import { expect, it, vi } from 'vitest';
import type { WebSocket } from 'ws';
import { PlayerConnection } from './PlayerConnection';

it('ends with a player who answers, but reads nothing', () => {
  const socket = Object.assign(new EventEmitter(), {
    OPEN: 1,
    readyState: 1,
    bufferedAmount: 0,
    ping: () => void socket.emit('pong'),
    send({ length }: string) {
      socket.bufferedAmount += length;
    },
    terminate: vi.fn(() => {
      // The sends left in the loop now return early, so terminate is called once.
      socket.readyState = 3;
      socket.emit('close');
    }),
  });
  const connection = new PlayerConnection(socket as unknown as WebSocket);
  const text = 'x'.repeat(900_000);
  // 4,500,000 characters are still allowed; sending stops at 20,700,000, the first total above the
  // limit.
  for (let i = 0; i < 5; i++) connection.send(text);
  expect(socket.terminate).not.toHaveBeenCalled();
  for (let i = 0; i < 100; i++) connection.send(text);
  expect(socket.terminate).toHaveBeenCalledOnce();
  expect(socket.bufferedAmount).toBeLessThan(30_000_000);
});
