/** Keeps the chats with the user's own AI provider in the user data folder, where all windows find them. */
import type { AiRequestSummary } from '@editor/services/generation';
import type { DesktopModules } from '@foundation/desktopBridge';
import { getAiRequestSummary } from '../model/aiRequest';
import type { StoredChat } from './ProviderChat';

const contentEnding = '.chat.json';
const summaryEnding = '.summary.json';

export interface ChatFiles {
  /** Undefined if there is no such chat, or its file is damaged. */
  read(id: string): Promise<StoredChat | undefined>;
  /** Changes with each save, in whatever window. */
  getVersion(id: string): Promise<number>;
  readSummaries(): Promise<AiRequestSummary[]>;
  write(chat: StoredChat): Promise<void>;
  remove(id: string): Promise<void>;
  /** Whether this window may change a chat: not while another one is at work there. */
  claim(id: string): Promise<boolean>;
  release(id: string): void;
}

function parse<Value>(json: string | undefined): Value | undefined {
  try {
    return json === undefined ? undefined : JSON.parse(json);
  } catch {
    return undefined;
  }
}

/** Lists show how a chat began. How it ended can be long. */
const summarize = ({ request }: StoredChat): AiRequestSummary => ({
  ...getAiRequestSummary(request),
  lastMessage: null,
});

export function openChatFiles({
  channels,
  fs,
  info,
  path,
}: Pick<DesktopModules, 'channels' | 'fs' | 'info' | 'path'>): ChatFiles {
  const files = fs.promises;
  const folder = path.join(info.userDataFolder, 'chats');
  const getPath = (id: string, ending: string): string => {
    if (!/^[\w-]+$/.test(id)) throw new Error('This is no id of a chat.');
    return path.join(folder, `${id}${ending}`);
  };
  const readTexts = async (paths: string[]): Promise<Record<string, string>> =>
    paths.length > 0 ? (await files.survey({ folders: [], texts: paths })).texts : {};
  /** Saves of one chat must not overtake each other. */
  let saving: Promise<unknown> = Promise.resolve();
  const inOrder = (work: () => Promise<void>): Promise<void> => {
    const result = saving.then(work);
    saving = result.catch(() => {});
    return result;
  };

  return {
    async read(id) {
      const file = getPath(id, contentEnding);
      return parse((await readTexts([file]))[file]);
    },
    getVersion: async (id) =>
      files.stat(getPath(id, contentEnding)).then(
        ({ modified }) => modified,
        () => 0,
      ),
    async readSummaries() {
      if (!(await files.exists(folder))) return [];
      const names = (await files.readFolder(folder)).map(({ name }) => name);
      const texts = await readTexts(
        names.filter((name) => name.endsWith(summaryEnding)).map((name) => path.join(folder, name)),
      );
      return Object.values(texts).flatMap((text) => parse<AiRequestSummary>(text) ?? []);
    },
    write: (chat) =>
      inOrder(async () => {
        const { id } = chat.request;
        await files.makeFolder(folder);
        await files.write(getPath(id, contentEnding), JSON.stringify(chat));
        await files.write(getPath(id, summaryEnding), JSON.stringify(summarize(chat)));
      }),
    remove: (id) =>
      inOrder(async () => {
        await files.remove(getPath(id, summaryEnding));
        await files.remove(getPath(id, contentEnding));
      }),
    claim: (id) => channels.invoke('ai-chat-claim', id),
    release: (id) => channels.send('ai-chat-release', id),
  };
}
