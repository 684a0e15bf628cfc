import '@editor/editor-functions/testing/callTool';
import {
  type AiAssistantContent,
  type AiOutputItem,
  type AiRequest,
  generationApi,
} from '@editor/services/generation';
import { expect, it } from 'vitest';
import { getFunctionCallsToProcess } from '../model/aiRequest';
import { buildChatMessageItems, type ChatMessageItem } from './chatMessageItems';

const user = (text: string): AiOutputItem => ({
  type: 'message',
  role: 'user',
  messageId: text,
  content: [{ type: 'user_request', text }],
});
const call = (call_id: string, name = 'create_scene', others = {}): AiAssistantContent => ({
  type: 'function_call',
  call_id,
  name,
  arguments: '{}',
  ...others,
});
const says = (text: string): AiAssistantContent => ({ type: 'output_text', text });
const ai = (...content: AiAssistantContent[]): AiOutputItem => ({
  type: 'message',
  role: 'assistant',
  messageId: JSON.stringify(content),
  content,
});
const output = (call_id: string, fields = {}, others = {}): AiOutputItem => ({
  type: 'function_call_output',
  call_id,
  messageId: `output ${call_id}`,
  output: JSON.stringify({ success: true, ...fields }),
  ...others,
});
const plan = (title: string) => ({ plan: { tasks: [{ id: title, title, status: 'pending' }] } });

const showCalls = (items: { functionCall: { call_id: string } }[]): string =>
  items.map(({ functionCall }) => functionCall.call_id).join('+');

function show(item: ChatMessageItem): string {
  switch (item.kind) {
    case 'user_message':
      return 'user';
    case 'text':
      return `text(${showCalls(item.functionCallItems)}) ${item.text}`;
    case 'function_call_group':
      return `group ${showCalls(item.items)}`;
    case 'save':
      return item.isSaving ? 'saving' : 'saved';
    case 'suggestions':
      return `suggestions(${showCalls(item.functionCallItems)})`;
    case 'orchestrator_plan':
      return `plan ${item.plan.tasks[0]!.title}: ${item.followingText?.text ?? ''}`;
  }
}

const version = (id: string) => ({ projectVersionIdAfterMessage: id });
const suggestions = (explanationMessage?: string) => ({
  suggestions: { explanationMessage, suggestions: [] },
});

it.each<[string, AiOutputItem[], string[]]>([
  ['nothing', [], []],
  [
    'calls of several messages together, unless a text explains them',
    [ai(call('A')), ai(call('B')), user('x'), ai(call('C'), says('1'), call('D'), says('2'), call('E'))],
    ['group A+B', 'user', 'text(C) 1', 'text(D) 2', 'group E'],
  ],
  [
    'calls of earlier messages before the text of a later one',
    [ai(call('A')), output('A'), ai(call('B'), says('1'))],
    ['group A', 'text(B) 1'],
  ],
  [
    "no calls that are the service's own, or that have their place in a plan",
    [
      ai(
        call('A', 'create_or_update_plan'),
        call('B', 'create_scene', { taskId: 't' }),
        call('C', 'unknown'),
      ),
    ],
    ['group C'],
  ],
  [
    'each save once',
    [
      ai(call('A')),
      output('A', {}, version('1')),
      ai(call('B')),
      output('B', {}, version('1')),
      ai(call('C')),
    ],
    ['group A', 'saved', 'group B+C'],
  ],
  [
    'only the latest of plans, unless something was said between them',
    [
      output('1', plan('one')),
      ai(call('A')),
      output('2', plan('two')),
      ai(says('Done.')),
      output('3', plan('three')),
    ],
    ['group A', 'plan two: Done.', 'plan three: '],
  ],
  [
    'the calls that an explanation is about with it',
    [ai(call('A')), output('A', {}, suggestions('Look')), ai(call('B')), output('B', {}, suggestions())],
    ['suggestions(A)', 'group B', 'suggestions()'],
  ],
])('shows %s', (_, items, shown) => {
  const request = { mode: 'orchestrator', output: items } as AiRequest;
  expect(buildChatMessageItems(request).map(show)).toEqual(shown);
});

it('shows what can be read of a chat, and does no call again because of the rest', () => {
  const answer = {
    ...{ id: 'chat', userId: 'ada', status: 'ready', mode: 'orchestrator' },
    output: [
      { ...user('x'), content: [{ text: 5 }, { text: 'Hello' }] },
      { ...ai(), content: 'Hello' },
      { ...ai(), content: [says('1'), { type: 'output_text', text: 5 }, { type: 'reasoning' }, null] },
      ai(call('A')),
      { type: 'function_call_output', call_id: 'A', output: { success: true } },
      { type: 'of a later version' },
      null,
    ],
  };
  const request = generationApi.endpoints['GET /ai-request/:id'].answer(answer, null);
  expect(buildChatMessageItems(request).map(show)).toEqual(['user', 'text() 1', 'group A']);
  expect(getFunctionCallsToProcess(request, null)).toEqual([]);
});
