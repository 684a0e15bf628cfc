import type { ApiService, ConnectionSummary } from '../../aiProviders/Providers';

type Connection = Pick<ConnectionSummary, 'provider' | 'service' | 'host' | 'model'>;

export const displayNames: Record<ConnectionSummary['provider'], string> = {
  codex: 'ChatGPT',
  claude: 'Claude',
  agy: 'Antigravity',
  api: 'API key',
};

const brandMarks: Record<string, string> = {
  codex: 'brands/chatgpt.svg',
  openai: 'brands/chatgpt.svg',
  claude: 'brands/claude.svg',
  agy: 'brands/antigravity.svg',
  openrouter: 'brands/openrouter.png',
  zukko: 'brands/zukko.svg',
};

export function getProviderName(
  { provider, service, host }: Connection,
  services: Record<string, ApiService>,
): string {
  if (provider !== 'api') return displayNames[provider];
  const { title, endpoint } = services[service ?? ''] ?? {};
  return (endpoint ? title : host) ?? displayNames.api;
}

/** A text with the brand mark of its provider in front, if it has one. */
export function addBrandMark(text: string, { provider, service }: Connection): (Node | string)[] {
  const path = brandMarks[provider === 'api' ? (service ?? '') : provider];
  if (!path) return [text];
  const mark = document.createElement('img');
  Object.assign(mark, { src: path, alt: '', className: 'mark' });
  return [mark, text];
}
