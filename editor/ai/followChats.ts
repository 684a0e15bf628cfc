/** The assistant's work in the background: it goes on whatever the window shows. */
import type { AiChats } from './AiChats';
import { processWaitingFunctionCalls } from './functionCalls/processFunctionCalls';
import { watchAiRequests } from './requests/watchAiRequests';

export function followChats(chats: AiChats): () => void {
  const { store } = chats;
  let seen = {};
  const runCalls = (): void => {
    const { aiRequests } = store.getState();
    if (aiRequests === seen) return;
    seen = aiRequests;
    processWaitingFunctionCalls(chats).catch((error) =>
      console.error('Unable to run the calls of the AI:', error),
    );
  };
  const stops = [watchAiRequests(chats), store.subscribe(runCalls)];
  runCalls();
  return () => {
    for (const stop of stops) stop();
  };
}
