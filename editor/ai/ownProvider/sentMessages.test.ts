/*
 * Tests how a chat is cut down before it goes to a provider: which pictures stay, what becomes of
 * arguments that are no JSON, and when long results are shortened. The chats are built from small
 * helpers, and most checks look at the JSON of what `getSentMessages` returns, where each "data:"
 * stands for one picture. The limits on length are there for cost, but the beginning of a chat
 * should also change seldom.
 */
import type { ChatMessage, ChatPart } from '@app/channels';
import { expect, it } from 'vitest';
import { getSentMessages, withoutOldPictures } from './sentMessages';

/**
 * The name takes the place of the picture's data, so that a match in the JSON tells which picture
 * is left.
 */
const picture = (name: string): ChatPart => ({ type: 'image_url', image_url: { url: `data:${name}` } });

it('sends the latest screenshots, and the pictures that the user attached last', () => {
  const attach = (name: string): ChatMessage => ({
    role: 'user',
    content: [{ type: 'text', text: `This is ${name}` }, picture(name)],
  });
  // Comes from the user as well: only the missing text part tells it from an attachment.
  const takeScreenshots = (...names: string[]): ChatMessage => ({
    role: 'user',
    content: names.map(picture),
  });
  const messages = [
    attach('a fox'),
    attach('a bear'),
    takeScreenshots('old'),
    takeScreenshots('left', 'right'),
  ];
  const sent = JSON.stringify(getSentMessages(messages));
  // The fox gives way to the bear, and "old" to the newer screenshots. The text beside the fox
  // stays.
  expect(sent.match(/data:[\w ]+/g)).toEqual(['data:a bear', 'data:left', 'data:right']);
  expect(sent).toContain('This is a fox');
  const answer = (content: string | null): ChatMessage => ({ role: 'assistant', content });
  const countAfter = (...answers: ChatMessage[]) =>
    JSON.stringify(getSentMessages([...messages, ...answers])).match(/data:/g)!.length;
  // A model that only goes on with its tools hasn't said yet what it saw.
  expect([[null], [null, null], ['I see.']].map((texts) => countAfter(...texts.map(answer)))).toEqual([
    3, 1, 1,
  ]);
});

it('forgets pictures after each answer that no later request has', () => {
  const result: ChatMessage = { role: 'tool', tool_call_id: '1', content: 'attached below' };
  const all: ChatMessage[] = [];
  let kept: ChatMessage[] = [];
  // Goes three times through four turns: a wish with a picture, a result with a screenshot, a
  // result alone, and a result with a screenshot that gets an answer in words.
  for (let turn = 0; turn < 12; turn++) {
    const shot: ChatMessage = { role: 'user', content: [picture(`shot ${turn}`)] };
    const wish: ChatMessage = { role: 'user', content: [{ type: 'text', text: 'More' }, picture(`${turn}`)] };
    const added = turn % 4 === 0 ? [wish] : turn % 4 === 2 ? [result] : [result, shot];
    all.push(...added);
    kept.push(...added);
    // `all` is never pruned and `kept` is after each answer, yet both must lead to the same
    // request.
    expect(getSentMessages(kept)).toEqual(getSentMessages(all));
    const answer: ChatMessage = { role: 'assistant', content: turn % 4 === 3 ? 'I see.' : null };
    all.push(answer);
    kept = withoutOldPictures([...kept, answer]);
    // Without any picture, `match` would give null and this line would throw, so one or two must
    // be left.
    expect(JSON.stringify(kept).match(/data:/g)!.length).toBeLessThan(3);
  }
});

it('sends each call with arguments that can be read', () => {
  const send = (json: string) => {
    const call = { id: '1', type: 'function', function: { name: 'create_scene', arguments: json } } as const;
    const [message] = getSentMessages([{ role: 'assistant', content: null, tool_calls: [call] }]);
    return message?.role === 'assistant' && message.tool_calls?.[0]?.function.arguments;
  };
  // The cut-off text is wrapped as a string under "unreadable", so that what is sent parses.
  expect(['{"a": 1}', '{"a": ', ''].map(send)).toEqual(['{"a": 1}', '{"unreadable":"{\\"a\\": "}', '{}']);
});

const answer: ChatMessage = { role: 'assistant', content: 'Let me see.' };
const makeResult = (index: number): ChatMessage => ({
  role: 'tool',
  tool_call_id: String(index),
  content: `Result ${index}: `.padEnd(10_000, '.'),
});

it('shortens old results, and changes seldom what a provider has cached', () => {
  const messages: ChatMessage[] = [];
  let cached: ChatMessage[] = [];
  let changes = 0;
  // Unshortened, the 100 results would come to a million characters.
  for (let index = 0; index < 100; index++) {
    messages.push(answer, makeResult(index));
    const sent = getSentMessages(messages);
    expect(sent.at(-1)).toEqual(messages.at(-1));
    expect(JSON.stringify(sent).length).toBeLessThan(200_000);
    // The last two messages are new in this round. If those before them differ from what was sent
    // last time, an old message was changed and the cached beginning no longer fits.
    if (JSON.stringify(sent.slice(0, -2)) !== JSON.stringify(cached)) changes++;
    cached = sent;
  }
  expect(changes).toBeLessThan(20);
  expect(cached[1]!.content).toContain('Result 0');
});

it('shortens what the model has read for events once it has written them and said that it is done', () => {
  const call = (name: string): ChatMessage => ({
    ...{ role: 'assistant', content: null },
    tool_calls: [{ id: name, type: 'function', function: { name, arguments: '{}' } }],
  });
  const messages = [call('search_docs'), makeResult(1), call('generate_events'), makeResult(2)];
  // The events are written, but the model hasn't said yet that it is done, so nothing is
  // shortened.
  expect(getSentMessages(messages)).toEqual(messages);
  messages.push({ role: 'assistant', content: 'Done.' }, { role: 'user', content: 'More' });
  const sent = getSentMessages(messages).map(({ content }) => content?.length ?? 0);
  expect([sent[1]! < 1000, sent[3]]).toEqual([true, 10_000]);
});

it('shortens no result before the model has read it, however many it asked for at once', () => {
  const messages: ChatMessage[] = [answer, ...Array.from({ length: 30 }, (_, index) => makeResult(index))];
  // These are 300,000 characters, and still all of them must go out once.
  expect(getSentMessages(messages)).toEqual(messages);
  // They may have been too much for it: then the user can still go on.
  messages.push({ role: 'user', content: 'Go on' });
  expect(JSON.stringify(getSentMessages(messages)).length).toBeLessThan(200_000);
});
