import { expect, it } from 'vitest';
import { parseReply } from './textToolCalls';

it('reads calls, and takes any other answer as a text for the user', () => {
  const calls = [{ name: 'create_scene', arguments: { scene_name: 'A' } }];
  expect(parseReply(`Sure: ${JSON.stringify({ text: 'On it.', calls })}`)).toMatchObject({
    content: 'On it.',
    tool_calls: [{ function: { name: 'create_scene', arguments: '{"scene_name":"A"}' } }],
  });
  for (const text of ['Hello.', 'An empty object is `{}`.', 'Not {JSON}'])
    expect(parseReply(text)).toEqual({ role: 'assistant', content: text });
});
