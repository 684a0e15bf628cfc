// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { makeTestChats, reply } from '../testing/makeTestChats';
import { handleNavigateHistory, resetNavigation } from './promptHistory';
import { startChatRequest } from './startChatRequest';

test('walks back through earlier prompts, and returns to what was typed in the same chat', async () => {
  const { chats, stop } = makeTestChats(() => reply('Done.'));
  stop();
  // The only prompt in the history, so index 0 is both the newest and the oldest.
  await startChatRequest(chats, { userRequest: 'Add a coin' });

  const walk = (chatKey: string, direction: 'up' | 'down', text: string) =>
    handleNavigateHistory(chats, chatKey, direction, text);
  // The second "up" is clamped to index 0 and gives null; the second "down" finds no position
  // left, as the first one deleted it.
  expect([
    walk('a', 'up', 'Half a sen'),
    walk('a', 'up', 'Add a coin'),
    walk('a', 'down', 'Add a coin'),
    walk('a', 'down', 'Half a sen'),
  ]).toEqual(['Add a coin', null, 'Half a sen', null]);

  walk('a', 'up', 'Only for this chat');
  // The position held for 'a' doesn't count for 'b', which starts at -1.
  expect([walk('b', 'down', ''), walk('b', 'up', 'Other'), walk('b', 'down', 'Add a coin')]).toEqual([
    null,
    'Add a coin',
    'Other',
  ]);

  walk('a', 'up', 'Old');
  // Without this, the next "up" would still be at index 0 and return null.
  resetNavigation(chats);
  expect([walk('a', 'up', 'New'), walk('a', 'down', 'Add a coin')]).toEqual(['Add a coin', 'New']);
});
