import { expect, test } from 'vitest';
import { beginMessagesFrame, multiplayerMessageManager, receiveCustomMessage } from './messageManager';

test('whoever sends faster than this game runs is not heard later and later', () => {
  const { getCustomMessageData, hasCustomMessageBeenReceived } = multiplayerMessageManager;
  receiveCustomMessage('Chat', 'Hello', 3);
  for (let i = 0; i < 100_000; i++) receiveCustomMessage('Position', i, 2);
  beginMessagesFrame(0);
  expect([getCustomMessageData('Chat'), getCustomMessageData('Position')]).toEqual(['Hello', '99000']);
  let frames = 0;
  while (hasCustomMessageBeenReceived('Position')) beginMessagesFrame(++frames);
  expect([frames, getCustomMessageData('Position')]).toEqual([1000, '99999']);
});
