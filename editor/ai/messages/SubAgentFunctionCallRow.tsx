/*
 * Shows a call that is carried out by a sub-agent, whose own request lives in the shared chat
 * state under aiRequestId. The status combines the output of the call with the state of that
 * request, its pending work and a possible wait for approval. Expanding the row loads the request
 * if it isn't there yet, then lists the prompt, the texts of the agent and its function calls in
 * order. Those calls are wrapped as items and drawn by the same row component as other calls.
 */
import type { Project } from '@core/library';
import type { AiRequest } from '@editor/services/generation';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { MessageSquareQuote, Reply } from 'lucide-react';
import { useState } from 'react';
import { useAiChats, useAiChatsState } from '../AiChats';
import {
  type EditorFunctionCallResult,
  getFunctionCallToOutputMap,
  hasAiRequestPendingWork,
  isAssistantMessage,
  parseJsonObject,
} from '../model/aiRequest';
import { getFunctionCallLabel } from '../model/getFunctionCallLabel';
import { loadSubAgent } from '../operations/aiRequestStorage';
import type { FunctionCallItem } from './chatMessageItems';
import { FunctionCallRow } from './FunctionCallRow';
import {
  FunctionCallRowLayout,
  type FunctionCallStatus,
  FunctionCallStatusIcon,
} from './FunctionCallRowLayout';

const PromptIcon = outlineIcon(MessageSquareQuote);
const OutputIcon = outlineIcon(Reply);

/** What a sub-agent was told, or says. */
function SubAgentTextRow({ text, textType }: { text: string; textType: 'prompt' | 'output' }) {
  const [isExpanded, setIsExpanded] = useState(false);
  const Icon = textType === 'prompt' ? PromptIcon : OutputIcon;
  // The collapsed label is the first line of the text, and expanding swaps in the whole text. The
  // label itself grows, so no children are passed as details.
  return (
    <FunctionCallRowLayout
      icon={<Icon style={{ fontSize: 15, opacity: 0.7 }} />}
      label={isExpanded ? text : text.split('\n', 1)[0]}
      labelOnOneLine={!isExpanded}
      isExpanded={isExpanded}
      onToggleExpanded={() => setIsExpanded(!isExpanded)}
    />
  );
}

function getSubAgentStatus(
  { existingFunctionCallOutput }: FunctionCallItem,
  agent: AiRequest | undefined,
  results: readonly EditorFunctionCallResult[],
  isWaiting: boolean,
): FunctionCallStatus {
  const output = existingFunctionCallOutput && parseJsonObject(existingFunctionCallOutput.output);
  const hasWork = !!agent && hasAiRequestPendingWork(agent, results);
  // The order of these checks decides between states that overlap. An error comes first, and a
  // stop is tested before the plain presence of an output, because a stopped call has an output
  // too and would otherwise count as finished.
  if (agent?.status === 'error' || output?.['success'] === false) return 'errored';
  if (output?.['stopped'] === true) return 'aborted';
  // An agent that is ready and has no work left counts as finished even before the call has its
  // output.
  if (existingFunctionCallOutput || (agent?.status === 'ready' && !hasWork)) return 'finished';
  // Work that waits for approval is shown as pending, not as working. So is a call without an
  // output whose agent isn't loaded: hasWork is false then.
  return hasWork && !isWaiting ? 'working' : 'pending';
}

/**
 * One shared array, so that the selector below returns the same reference each time there are no
 * results. A new empty array per call would look like a change of state.
 */
const noResults: readonly EditorFunctionCallResult[] = [];

interface SubAgentFunctionCallRowProps {
  project: Project | null;
  item: FunctionCallItem;
  isRequestStopped: boolean;
  /** The sub-agent's own request. */
  aiRequestId: string;
}

/** A call that another agent does, with all that it does. */
export function SubAgentFunctionCallRow({
  project,
  item,
  isRequestStopped,
  aiRequestId,
}: SubAgentFunctionCallRowProps) {
  const chats = useAiChats();
  const [isExpanded, setIsExpanded] = useState(false);
  // Undefined until the request is in the chat state. The row still works then, with the label,
  // the prompt and a status taken from the output alone.
  const agent = useAiChatsState(({ aiRequests }) => aiRequests.get(aiRequestId));
  const results = useAiChatsState((state) => state.editorFunctionCallResults.get(aiRequestId) ?? noResults);
  const isWaiting = useAiChatsState((state) => state.pendingEditApproval?.aiRequestId === aiRequestId);
  const status = getSubAgentStatus(item, agent, results, isWaiting);
  const prompt = SafeExtractor.extractStringProperty(parseJsonObject(item.functionCall.arguments), 'prompt');
  // Built just while the row is open, as nobody sees it otherwise. Null also hides the messages
  // below.
  const outputs = agent && isExpanded ? getFunctionCallToOutputMap(agent) : null;
  // An agent that failed or was stopped won't go on with its calls, so they are treated as stopped
  // even if the outer request wasn't.
  const hasStopped = isRequestStopped || status === 'aborted' || status === 'errored';
  return (
    <FunctionCallRowLayout
      icon={<FunctionCallStatusIcon status={isRequestStopped && status === 'pending' ? 'aborted' : status} />}
      label={getFunctionCallLabel(item.functionCall, project)}
      isExpanded={isExpanded}
      onToggleExpanded={() => {
        // Loading isn't awaited: the row opens at once with the prompt, and the rest follows when
        // the agent is there.
        setIsExpanded(!isExpanded);
        // In a chat of the history, nobody has followed it.
        if (!agent) void loadSubAgent(chats, aiRequestId);
      }}
    >
      {prompt?.trim() && <SubAgentTextRow text={prompt.trim()} textType="prompt" />}
      {outputs &&
        agent?.output.filter(isAssistantMessage).map(({ messageId, content }) =>
          content.map((part, index) => {
            // The index starts again at 0 in every message, so the message id is needed to tell
            // their parts apart.
            const key = `${messageId}:${index}`;
            if (part.type === 'output_text')
              return (
                part.text.trim() && <SubAgentTextRow key={key} text={part.text.trim()} textType="output" />
              );
            // Calls that have a sub-agent of their own aren't listed here, nor are parts that are
            // neither text nor a call.
            if (part.type !== 'function_call' || part.subAgentAiRequestId) return null;
            // The map is keyed by the part objects themselves, so it has to be built from the same
            // agent whose output is walked here.
            const existingFunctionCallOutput = outputs.get(part) ?? null;
            // Matched by call_id, and passed on just as long as the request holds no output for
            // the call, so the item doesn't carry both.
            const result = results.find(({ call_id }) => call_id === part.call_id) ?? null;
            return (
              <FunctionCallRow
                key={key}
                project={project}
                item={{
                  key,
                  functionCall: part,
                  existingFunctionCallOutput,
                  editorFunctionCallResult: existingFunctionCallOutput ? null : result,
                }}
                isRequestStopped={hasStopped}
              />
            );
          }),
        )}
    </FunctionCallRowLayout>
  );
}
