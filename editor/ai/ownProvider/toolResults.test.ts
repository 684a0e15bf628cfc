/*
 * Checks readToolResult from its JSON input to the text and pictures that the model gets. One test
 * feeds a script's call records and looks at how they are merged and shortened, the other feeds
 * documentation and a screenshot. What was read earlier is passed as further strings, since that
 * decides which entries are repeated.
 */
import { expect, it } from 'vitest';
import { readToolResult } from './toolResults';

const read = (output: object, ...earlier: string[]) => readToolResult(JSON.stringify(output), earlier);

it('tells once what many calls of a script have done, and all that differs', () => {
  // Two such records differ in the quoted name and the id, which getGist blanks together with the
  // numbers, so Coin and Hero become one summary.
  const put = (objectName: string, id: string) => ({
    ...{ functionName: 'put_2d_instances', args: { object_name: objectName }, success: true },
    output: { message: `Created 1 new instance of object "${objectName}" (id: ${id}) at 10, 20.` },
  });
  const refused = (message: string) => ({ ...put('Bat', 'a'), success: false, output: { message } });
  const warned = { ...put('Bat', 'b'), output: { message: 'Done.', warnings: 'No layer "Sky".' } };
  const functionCallRecords = [
    put('Coin', '0a2-1'),
    put('Hero', '77f-2'),
    warned,
    warned,
    refused('No such layer.'),
    refused('No such object.'),
  ];
  // Holds "No such object", which is why the last call loses its message while "No such layer."
  // stays.
  const error = { message: 'Function "put_2d_instances" failed: No such object. The script was stopped.' };
  const result = {
    success: false,
    functionCallRecords,
    consoleLogs: [],
    returnValue: null,
    error,
  };
  const { calls, ...others } = JSON.parse(read(result).text);
  // Six records give five summaries: calls with warnings or failures are never merged, even when
  // equal.
  expect(calls).toMatchObject([
    { output: { message: expect.stringContaining('"Coin"') }, moreCallsLikeThis: 1 },
    { output: { warnings: 'No layer "Sky".' } },
    { output: { warnings: 'No layer "Sky".' } },
    { args: { object_name: 'Bat' }, output: { message: 'No such layer.' } },
    { args: { object_name: 'Bat' }, output: {} },
  ]);
  expect(others).toEqual({ success: false, error });
  // toMatchObject accepts further fields in an output, so the dropped message needs this strict
  // check.
  expect(calls.at(-1).output).toEqual({});
});

it('repeats no documentation that the model can still read, and takes the screenshots out', () => {
  const [first, second] = [
    '- action `Delete({object})`: Delete\nit.',
    '- action `Create({object})`: Create one.',
  ];
  // The first entry spans two lines, and a new one starts at a line that begins with "- ".
  const docs = `${first}\n${second}`;
  expect(read({ success: true, docs }).text).toBe(docs);
  expect(read({ success: true, docs }, `${first}\n…`).text).toBe(
    `${second}\n(and 1 that you have read above)`,
  );
  const { text, images } = read({ success: true, screenshots: [{ frame: 1, jpegBase64: 'AAAA' }] });
  expect([JSON.parse(text).screenshots, images]).toEqual([
    [{ frame: 1, jpegBase64: 'attached below' }],
    [{ type: 'image_url', image_url: { url: 'data:image/jpeg;base64,AAAA' } }],
  ]);
});
