/**
 * One chat with the user's own AI provider. It keeps the messages as the provider got and sent them: providers cache an
 * unchanged beginning, and some want their signatures back. `request` is the same chat as the screens show it.
 */
import type {
  ChatCompletion,
  ChatCompletionRequest,
  ChatMessage,
  ChatPart,
  ChatReply,
  ChatTool,
} from '@app/channels';
import type {
  AiAssistantContent,
  AiFunctionCall,
  AiFunctionCallOutput,
  AiMessageAttachment,
  AiOutputItem,
  AiRequest,
} from '@editor/services/generation';
import { parseJsonObject } from '../model/aiRequest';
import { getSentMessages, getVariants, withoutOldPictures } from './sentMessages';
import { readToolResult, withoutScreenshots } from './toolResults';

export interface StoredChat {
  request: AiRequest;
  messages: ChatMessage[];
  /** The provider's ids of the calls that the editor still has to answer, by ours. */
  openCalls: Record<string, string>;
  /** What the provider was last told about the project. */
  projectDescription: string;
  hasProject: boolean;
}

export interface ProviderChatServices {
  complete(request: ChatCompletionRequest, signal: AbortSignal): Promise<ChatCompletion>;
  getInstructions(hasProject: boolean, isShort: boolean): string;
  getTools(hasProject: boolean, isShort: boolean): ChatTool[];
  describeTools(names: unknown): string;
  makeId(): string;
  /** Resolves when it is stored. Never rejects. */
  onChanged(chat: StoredChat): Promise<void>;
}

interface AddedContent {
  userMessage: string;
  attachments: AiMessageAttachment[];
  /** The attached pictures, and what is to be known of the other files. */
  attachedParts: ChatPart[];
  functionCallOutputs: AiFunctionCallOutput[];
  /** Null while no project is open. */
  project: { gameId: string; description: string } | null;
}

/** Answers of the model without the user. Each is paid for. */
const mostTurns = 60;
/** Services that choose among models say "not found" when none takes pictures. */
const refusalOfMessages = /^(api-error-4(00|04|13|15|22)|context-too-large)$/;
const interruptedOutput = JSON.stringify({ success: false, message: 'Not run: the user stopped it.' });

export class ProviderChat {
  private running: AbortController | null = null;
  private turns = 0;
  /** What the provider doesn't take back. */
  private refusedFields: ReadonlySet<string> = new Set();
  /** The model takes little text: it gets the descriptions of most tools only when it asks for them. */
  private isShort = false;

  constructor(
    readonly stored: StoredChat,
    private readonly services: ProviderChatServices,
  ) {}

  get isRunning(): boolean {
    return this.running !== null;
  }

  /** The model or the editor is at work. */
  get isBusy(): boolean {
    const { request, openCalls } = this.stored;
    return this.isRunning || (request.status === 'ready' && Object.keys(openCalls).length > 0);
  }

  update(changes: Partial<AiRequest>): Promise<void> {
    this.stored.request = { ...this.stored.request, ...changes, updatedAt: new Date().toISOString() };
    return this.services.onChanged(this.stored);
  }

  /** Takes what the editor or the user adds, and lets the model go on. */
  add({ userMessage, attachments, attachedParts, functionCallOutputs, project }: AddedContent): void {
    const { stored, services } = this;
    const hasUserContent = !!userMessage || attachments.length > 0;
    const outputs = new Map(functionCallOutputs.map(({ call_id, output }) => [call_id, output]));
    // Providers refuse a chat in which a call has no output.
    if (hasUserContent)
      for (const callId of Object.keys(stored.openCalls))
        if (!outputs.has(callId)) outputs.set(callId, interruptedOutput);
    this.answerCalls([...outputs]);
    // Should the work of its tools be gone later, the model has to know.
    if (functionCallOutputs.length > 0 && project?.description !== stored.projectDescription)
      stored.projectDescription = '';
    const lastResult = stored.messages.findLast(({ role }) => role === 'tool');
    if (project && !stored.hasProject && functionCallOutputs.length > 0 && lastResult) {
      // A tool has just made it.
      lastResult.content += describeProject(project.description);
      stored.projectDescription = project.description;
    }
    stored.hasProject = !!project;
    if (project) stored.request = { ...stored.request, gameId: project.gameId };
    if (hasUserContent) {
      this.turns = 0;
      const isNews = project && project.description !== stored.projectDescription;
      const text = isNews ? userMessage + describeProject(project.description) : userMessage;
      if (isNews) stored.projectDescription = project.description;
      stored.messages.push({
        role: 'user',
        content: attachedParts.length > 0 ? [{ type: 'text', text }, ...attachedParts] : text,
      });
      this.show({
        type: 'message',
        role: 'user',
        messageId: services.makeId(),
        content: [{ type: 'user_request', text: userMessage }],
        ...(attachments.length > 0 && { attachments }),
      });
    }
    void this.run();
  }

  private show(item: AiOutputItem): void {
    const { request } = this.stored;
    this.stored.request = { ...request, output: [...request.output, item] };
  }

  private answerCalls(outputs: [callId: string, output: string][]): void {
    const { stored, services } = this;
    const images: ChatPart[] = [];
    const read = getSentMessages(stored.messages, { isShort: this.isShort }).flatMap((message) =>
      message.role === 'tool' ? message.content : [],
    );
    for (const [callId, output] of outputs) {
      const providerId = stored.openCalls[callId];
      // It was answered before.
      if (providerId === undefined) continue;
      delete stored.openCalls[callId];
      const result = readToolResult(output, read);
      read.push(result.text);
      images.push(...result.images);
      stored.messages.push({ role: 'tool', tool_call_id: providerId, content: result.text });
      this.show({
        type: 'function_call_output',
        call_id: callId,
        output: withoutScreenshots(output),
        messageId: services.makeId(),
      });
    }
    // The results of tools hold text only.
    if (images.length > 0) stored.messages.push({ role: 'user', content: images });
  }

  /** The user wants it to go on: the model may take as many steps as after a message. */
  retry(): void {
    this.turns = 0;
    void this.run();
  }

  /** Resolves when it is the editor's turn again, or the user's. Never rejects: the request has the error. */
  private async run(): Promise<void> {
    const { stored } = this;
    if (this.running || Object.keys(stored.openCalls).length > 0) return;
    const running = new AbortController();
    this.running = running;
    // What the user has written must not be lost with a program that ends while the model answers.
    await this.update({ status: 'working', error: null });
    if (running.signal.aborted) return;
    try {
      for (;;) {
        if (this.turns++ >= mostTurns)
          throw new TurnError('repeated-tool-call-loop', 'The AI took too many steps without an answer.');
        const reply = await this.complete(running.signal);
        if (running.signal.aborted) return;
        if (this.receive(reply)) break;
        void this.update({});
      }
      this.running = null;
      void this.update({ status: 'ready' });
    } catch (error) {
      if (running.signal.aborted) return;
      this.running = null;
      const { code = 'provider-error', message } = error as Error & { code?: string };
      void this.update({ status: 'error', error: { code, message } });
    } finally {
      if (this.running === running) this.running = null;
    }
  }

  private async complete(signal: AbortSignal): Promise<ChatReply> {
    const { stored, services, isShort } = this;
    const instructions = services.getInstructions(stored.hasProject, isShort);
    const system: ChatMessage = { role: 'system', content: instructions };
    const tools = services.getTools(stored.hasProject, isShort);
    let failure = { code: 'provider-error', message: '' };
    for (const { messages, refusedFields } of getVariants(stored.messages, this.refusedFields)) {
      const sent = [system, ...getSentMessages(messages, { refusedFields, isShort })];
      const answer = await services.complete({ messages: sent, tools }, signal);
      // The user may have added to them.
      signal.throwIfAborted();
      if ('error' in answer) {
        failure = answer.error;
        if (refusalOfMessages.test(failure.code)) continue;
      }
      // What this variant leaves out would have each later message refused, too.
      stored.messages = messages;
      this.refusedFields = refusedFields;
      if ('reply' in answer) return answer.reply;
      break;
    }
    if (failure.code === 'context-too-large' && !isShort) {
      this.isShort = true;
      return this.complete(signal);
    }
    throw new TurnError(failure.code, failure.message);
  }

  /** Returns whether the model waits for the editor, or is done. */
  private receive(reply: ChatReply): boolean {
    const { stored, services } = this;
    const { tool_calls, content, ...others } = reply;
    const usedIds = new Set<string>();
    const calls = (tool_calls ?? []).map((call) => {
      const id = call.id && !usedIds.has(call.id) ? call.id : services.makeId();
      usedIds.add(id);
      return { ...call, id };
    });
    if (!content && calls.length === 0) throw new TurnError('empty-answer', 'The model answered nothing.');
    stored.messages.push({
      ...others,
      role: 'assistant',
      content: content || null,
      ...(calls.length > 0 && { tool_calls: calls }),
    });
    // The page, and the file of the chat, would hold all screenshots of a day.
    stored.messages = withoutOldPictures(stored.messages);

    const parts: AiAssistantContent[] = content ? [{ type: 'output_text', text: content }] : [];
    const outputs: [string, string][] = [];
    for (const { id, function: called } of calls) {
      const args = parseJsonObject(called.arguments || '{}');
      if (called.name === 'describe_tools') {
        const text = services.describeTools(args?.['names']);
        stored.messages.push({ role: 'tool', tool_call_id: id, content: text });
        continue;
      }
      const isIndirect = called.name === 'call_tool';
      const call: AiFunctionCall = {
        type: 'function_call',
        // Unlike those of many providers, our ids are unique: the editor never runs a call twice.
        call_id: services.makeId(),
        name: String(isIndirect ? args?.['name'] : called.name),
        arguments: (isIndirect ? toJson(args?.['arguments_json']) : called.arguments) || '{}',
      };
      stored.openCalls[call.call_id] = id;
      parts.push(call);
      if (call.name === 'create_or_update_plan') outputs.push([call.call_id, toPlanOutput(args)]);
    }
    if (parts.length > 0)
      this.show({ type: 'message', role: 'assistant', messageId: services.makeId(), content: parts });
    this.answerCalls(outputs);
    return calls.length === 0 || Object.keys(stored.openCalls).length > 0;
  }

  suspend(): void {
    this.running?.abort();
    this.running = null;
    void this.update({ status: 'suspended' });
  }
}

class TurnError extends Error {
  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

/** Models also write the object itself where its text is asked for. */
const toJson = (value: unknown): string =>
  typeof value === 'string' ? value : value === undefined ? '' : JSON.stringify(value);

const describeProject = (description: string): string => `\n\n<project>\n${description}\n</project>`;

function toPlanOutput(args: Record<string, unknown> | undefined): string {
  const tasks = args?.['tasks'];
  return JSON.stringify(
    Array.isArray(tasks)
      ? { success: true, plan: { tasks } }
      : { success: false, message: 'Give `tasks`, a list.' },
  );
}
