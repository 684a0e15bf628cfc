/*
 * Feeds whole model answers to `parseReply` and checks its three outcomes: a reply with calls, an
 * exception, or the text itself as content.
 */
import { expect, it } from 'vitest';
import { parseReply } from './textToolCalls';

it('reads calls, refuses broken ones, and takes any other answer as a text for the user', () => {
  const script = 'if "\\\\":\n\tpass';
  const write = (args: unknown) =>
    JSON.stringify({ text: 'On it.', calls: [{ name: 'write', arguments: args }] }, null, 2);
  const json = write({ script });
  // Raw line breaks and tabs inside a string are invalid JSON.
  const withLineBreaks = json.replace('\\n', '\n').replace('\\t', '\t');
  expect(withLineBreaks).not.toBe(json);
  const args = JSON.stringify({ script });
  // `write` escapes these again, so only the inner JSON is invalid.
  const argsWithLineBreaks = args.replace('\\n', '\n').replace('\\t', '\t');
  for (const text of [
    `Sure: ${json}`,
    `<think>A {brace}</think>${json}`,
    withLineBreaks,
    write(args),
    write(argsWithLineBreaks),
  ])
    expect(parseReply(text)).toMatchObject({
      content: 'On it.',
      tool_calls: [{ function: { name: 'write', arguments: JSON.stringify({ script }) } }],
    });
  // The slice drops `]`, a line break and `}`. Both texts still contain `"calls": [`, without
  // which a failed parse counts as plain text.
  for (const text of [json + json, json.slice(0, -3)])
    expect(() => parseReply(text)).toThrow("can't be read");
  for (const text of ['Hello.', 'An empty object is `{}`.', 'Not {JSON}'])
    expect(parseReply(text)).toEqual({ role: 'assistant', content: text });
});
