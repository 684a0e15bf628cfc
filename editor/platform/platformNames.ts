/** The ids, names and addresses that the games platform and its users give: checked before they become part of a URL. */
import type { PlatformNetwork } from './chainRecords';

export const isPlatformGameId = (text: string): boolean =>
  /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i.test(text);

/** Whether it can be the address of a wallet, or of a token's mint. */
export const isBase58Address = (text: string): boolean => /^[1-9A-HJ-NP-Za-km-z]{32,44}$/.test(text);

/** What names a value, a reward's event, a quest or a leaderboard. */
export const isNameKey = (text: string): boolean => /^[a-z][a-z0-9_]{0,31}$/.test(text);

/** Over plain http, the platform can only be on this computer. */
export const isValidPlatformApiUrl = (text: string): boolean =>
  URL.canParse(text) &&
  (/^https:\/\/\S+$/.test(text) || /^http:\/\/(127\.0\.0\.1|localhost)(:\d+)?(\/\S*)?$/.test(text));

/** A platform can't call the mainnet a test network. */
export const getNetworkName = ({ chainId, name }: PlatformNetwork): string =>
  chainId === 101 ? 'Solana' : name;

export const shortenAddress = (text: string): string =>
  text.length > 12 ? `${text.slice(0, 6)}…${text.slice(-4)}` : text;

export const isValidNickname = (text: string): boolean =>
  /^[a-z0-9][a-z0-9_-]{1,22}[a-z0-9]$/i.test(text.trim());

/** The code of a sign-in that one device starts and another one approves. */
export const isSignInCode = (text: string): boolean => /^[0-9a-f]{32}$/.test(text);
/** What both devices show, so that the user can compare. */
export const getMatchCode = (code: string): string => code.slice(-6).toUpperCase();
