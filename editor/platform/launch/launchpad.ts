import { ProductConfig } from '@foundation/ProductConfig';
import { isBase58Address } from '../platformNames';

const { launchpadName, launchpadOrigin, websiteUrl } = ProductConfig;

/** The page where everybody can play a published game. */
export const getGamePageUrl = (gameId: string): string => `${websiteUrl}/game/${gameId}`;
export const getCoinPageUrl = (mint: string): string => `${launchpadOrigin}/coin/${mint}`;
export const launchpadCreateUrl = `${launchpadOrigin}/create`;
export { launchpadName };
/** A coin names the page of its game, so this build must know both. */
export const hasLaunchpad = launchpadOrigin !== '' && websiteUrl !== '';

export const isLaunchpadUrl = (text: string): boolean =>
  launchpadOrigin !== '' && text.trim().startsWith(`${launchpadOrigin}/`);

/** The mint that users name: by its address, or by the coin's page on the launchpad. Empty for everything else. */
export function parseLaunchpadCoinAddress(text: string): string {
  const address = text.trim();
  if (isBase58Address(address)) return address;
  if (!isLaunchpadUrl(address) || !URL.canParse(address)) return '';
  const { origin, pathname } = new URL(address);
  const [, kind, mint = ''] = pathname.split('/');
  return origin === launchpadOrigin && kind === 'coin' && isBase58Address(mint) ? mint : '';
}
