import type { Project } from '@core/library';
import type { AiFunctionCall, AiFunctionCallOutput, AiRequest } from '@editor/services/generation';
import { ScrollView } from '@ui/layout/ScrollView';
import { useMemo } from 'react';
import { useAiChatsState } from '../AiChats';
import {
  getFunctionCallToOutputMap,
  getPlan,
  isAssistantMessage,
  isFunctionCallOutput,
  isUserMessage,
} from '../model/aiRequest';
import { AssistantText } from './AssistantText';
import { ErrorRow } from './ErrorRow';
import { FunctionCallRow } from './FunctionCallRow';
import { PlanRow } from './PlanRow';
import { SuggestionsRow } from './SuggestionsRow';
import { UserMessage } from './UserMessage';

interface ChatMessagesProps {
  project: Project | null;
  aiRequest: AiRequest;
}

/** The conversation of a chat, with a row for each message, call and plan. */
export function ChatMessages({ project, aiRequest }: ChatMessagesProps) {
  const { output } = aiRequest;
  const outputs = useMemo(() => getFunctionCallToOutputMap({ output }), [output]);
  const results = useAiChatsState((state) => state.editorFunctionCallResults.get(aiRequest.id));
  const renderCall = (call: AiFunctionCall, callOutput: AiFunctionCallOutput | null) => (
    <FunctionCallRow
      key={call.call_id}
      project={project}
      functionCall={call}
      functionCallOutput={callOutput}
      result={results?.find(({ call_id }) => call_id === call.call_id) ?? null}
    />
  );
  return (
    <ScrollView>
      {output.map((item, index) => {
        const key = item.messageId ?? index;
        if (isUserMessage(item)) return <UserMessage key={key} message={item} />;
        if (isAssistantMessage(item))
          return (
            <div key={key}>
              {item.content.map((part, partIndex) =>
                part.type === 'function_call' ? (
                  renderCall(part, outputs.get(part) ?? null)
                ) : (
                  // biome-ignore lint/suspicious/noArrayIndexKey: parts are only ever added
                  <AssistantText key={partIndex} part={part} />
                ),
              )}
            </div>
          );
        const plan = isFunctionCallOutput(item) && getPlan(item);
        return plan ? <PlanRow key={key} plan={plan} /> : null;
      })}
      <SuggestionsRow aiRequest={aiRequest} />
      <ErrorRow aiRequest={aiRequest} />
    </ScrollView>
  );
}
