/** A long chat must not be felt: neither while typing nor while scrolling. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { logIn } from '@editor/account/testing/logIn';
import { type DesktopEditor, openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { runPaletteCommand } from '@editor/app-desktop/testing/visitEditors';
import type { AiOutputItem } from '@editor/services/generation';
import { afterAll, beforeAll, bench, describe } from 'vitest';
import { people } from '../../services/people';
import { type LocalServices, startServices } from '../../services/startServices';
import { openChat, sendMessage } from './testing/openGame';

const folder = mkdtempSync(join(tmpdir(), 'kelvaro-long-chat-'));
/**
 * The limit for the mean of the steps in one measurement, not for a single step.
 */
const longestScriptMs = 8;
/**
 * 200 messages are 100 questions and 100 answers. With 5 calls for each answer this makes the 500
 * calls named below.
 */
const [messagesCount, callsPerAnswer] = [200, 5];
let services: LocalServices;
let editor: DesktopEditor;

/** A question and its answer, with the calls that it took. */
const makeExchange = (index: number): AiOutputItem[] => {
  // The ids hold the index of the exchange, so they are unique in the whole chat and each output
  // finds its call.
  const calls = Array.from({ length: callsPerAnswer }, (_, call) => ({
    type: 'function_call' as const,
    call_id: `${index}-${call}`,
    name: 'create_scene',
    arguments: JSON.stringify({ scene_name: `Scene ${index}-${call}` }),
  }));
  // The calls come before the text, as parts of the same message. Their outputs follow as items of
  // their own, so one exchange has 7 items: question, answer and 5 outputs.
  const content = [...calls, { type: 'output_text' as const, text: `Here is **answer ${index}**.` }];
  return [
    {
      type: 'message',
      role: 'user',
      messageId: `question ${index}`,
      content: [{ type: 'user_request', text: `Question ${index}` }],
    },
    { type: 'message', role: 'assistant', messageId: `answer ${index}`, content },
    ...calls.map(
      ({ call_id }): AiOutputItem => ({
        type: 'function_call_output',
        call_id,
        messageId: `output ${call_id}`,
        output: '{"success":true}',
      }),
    ),
  ];
};

beforeAll(async () => {
  services = await startServices();
  editor = await openDesktopEditor({ folder, servicesUrl: services.url });
  const { page } = editor;
  await page.waitForSelector('#home-create-tab');
  await runPaletteCommand('Open My Profile')(page);
  await logIn(page, people.ada);
  await openChat(page);
  // This real message creates the chat in the services, which is then made long by hand.
  await sendMessage(page, 'Hello');
  await page.getByText('You said: Hello').waitFor();
  const [chat] = services.state.chats.values();
  // Put in front, so that 'Hello' stays the latest exchange and can be waited for at the end of
  // the chat.
  chat!.request.output.unshift(
    ...Array.from({ length: messagesCount / 2 }, (_, index) => makeExchange(index)).flat(),
  );
  // The page still holds the short chat. After loading again it gets the long one from the
  // services, listed under its new first question.
  await page.reload();
  await openChat(page);
  await page.getByRole('button', { name: 'Show the chats' }).click();
  await page.getByRole('button', { name: 'Question 0' }).click();
  await page.getByText('You said: Hello').waitFor();
});
// The editor is closed before its folder is removed. The retries help where files stay locked for
// a moment after that.
afterAll(async () => {
  await editor.close();
  await services.close();
  rmSync(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

/** Throws when one of the steps runs scripts for longer than a frame allows. */
async function measure(step: () => Promise<void>): Promise<void> {
  const session = await editor.page.context().newCDPSession(editor.page);
  await session.send('Performance.enable');
  // The browser counts ScriptDuration in seconds from the start, so only the difference between
  // two readings tells what the steps took.
  const getScriptMs = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'ScriptDuration')!.value * 1000;
  };
  const count = 20;
  const before = await getScriptMs();
  for (let index = 0; index < count; index++) await step();
  const each = (await getScriptMs()) - before;
  console.log(`${(each / count).toFixed(1)} ms of scripts for each step`);
  // For example, 180 ms for 20 steps are 9 ms each, which throws, while 150 ms are 7.5 and pass.
  if (each / count > longestScriptMs) throw new Error('A step takes longer than a frame allows.');
}

describe('with 200 messages and 500 calls', () => {
  // With both times at 0, the iterations alone decide: one round to warm up and two that count,
  // each of 20 steps. Without throws, an error from measure() would not fail the run.
  const options = { iterations: 2, warmupIterations: 1, time: 0, warmupTime: 0, throws: true };
  bench(
    'typing',
    () => measure(() => editor.page.getByRole('textbox', { name: 'Ask AI' }).press('x')),
    options,
  );
  bench(
    'scrolling',
    async () => {
      // The wheel acts on what is under the pointer, so it is first brought over the messages,
      // outside the measured time. A negative distance scrolls up, towards the older ones.
      await editor.page.getByText('You said: Hello').hover();
      await measure(() => editor.page.mouse.wheel(0, -300));
    },
    options,
  );
});
