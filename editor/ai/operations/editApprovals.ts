import type { AiChats, AiChatsState, PendingEditApproval } from '../AiChats';

interface WaitingApproval {
  approval: PendingEditApproval;
  answer(isApproved: boolean): void;
}

/** By window. The first one is shown. */
const queues = new WeakMap<AiChats, WaitingApproval[]>();

function setQueue(chats: AiChats, queue: WaitingApproval[]): void {
  queues.set(chats, queue);
  chats.store.update({ pendingEditApproval: queue[0]?.approval ?? null });
}

/** The question that a chat has to show: its own, or that of a sub-agent. */
export function getPendingEditApproval(
  { pendingEditApproval: approval, aiRequests }: AiChatsState,
  aiRequestId: string,
): PendingEditApproval | null {
  const asker = approval?.aiRequestId ?? '';
  return asker === aiRequestId || aiRequests.get(asker)?.parentAiRequestId === aiRequestId ? approval : null;
}

/** Asks the user whether calls may change the project. Resolves to false when the question is dropped. */
export const requestEditApproval = (chats: AiChats, approval: PendingEditApproval): Promise<boolean> =>
  new Promise((answer) => setQueue(chats, [...(queues.get(chats) ?? []), { approval, answer }]));

/** Answers the question that is shown. A refusal refuses those that wait behind it, too. */
export function resolveEditApproval(chats: AiChats, isApproved: boolean): void {
  const [first, ...others] = queues.get(chats) ?? [];
  setQueue(chats, isApproved ? others : []);
  first?.answer(isApproved);
  if (!isApproved) for (const { answer } of others) answer(false);
}
