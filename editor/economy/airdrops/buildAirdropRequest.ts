/*
 * Turns the typed fields of the airdrop form into a request, or into null while the amount, the
 * value or the chosen kind of recipients isn't valid. The dialog uses `parseWalletList` too, so
 * its messages and the request agree on what counts as an address.
 */
import type { AirdropRequest, AirdropTarget, PeriodChoice } from '@editor/platform/economyRecords';
import { isBase58Address } from '@editor/platform/platformNames';
import { parseTokenAmount, parseWholeNumber } from '../amounts';

export const airdropRecipientLimit = 1000;
const mostPlaces = 100;

/** What is in the fields of the form. */
export interface AirdropForm {
  amount: string;
  currency: string;
  kind: AirdropTarget['kind'];
  wallets: string;
  board: string;
  period: PeriodChoice;
  top: string;
  atLeast: string;
}

/** The addresses in a text, one in a line or with commas, each once. */
export function parseWalletList(text: string): { wallets: string[]; invalid: string[]; repeated: number } {
  const entries = text
    .split(/[\n,]/)
    .map((entry) => entry.trim())
    .filter(Boolean);
  const valid = entries.filter(isBase58Address);
  // A set keeps the order of first appearance. For valid entries A, B, A this leaves A, B and a
  // `repeated` of 1.
  const wallets = [...new Set(valid)];
  return {
    wallets,
    invalid: entries.filter((entry) => !isBase58Address(entry)),
    repeated: valid.length - wallets.length,
  };
}

function buildTarget(form: AirdropForm, tokenDecimals: number | null): AirdropTarget | null {
  const { kind, board, period } = form;
  switch (kind) {
    case 'list': {
      const { wallets, invalid } = parseWalletList(form.wallets);
      // One wrong entry holds back the whole list, so no address is dropped silently.
      const isValid = wallets.length > 0 && wallets.length <= airdropRecipientLimit && invalid.length === 0;
      return isValid ? { kind, wallets } : null;
    }
    case 'leaderboard': {
      // Text that isn't a whole number becomes 0 and fails the range check: "010" gives 10, "0"
      // and "ten" give null.
      const top = Number(parseWholeNumber(form.top) ?? 0);
      return board && top > 0 && top <= mostPlaces ? { kind, board, period, top } : null;
    }
    case 'players':
      return { kind };
    case 'holders': {
      const atLeast = tokenDecimals === null ? null : parseTokenAmount(form.atLeast, tokenDecimals);
      return atLeast ? { kind, atLeast } : null;
    }
  }
}

/** Null while something that was typed can't be sent. */
export function buildAirdropRequest(form: AirdropForm, tokenDecimals: number | null): AirdropRequest | null {
  const amount = parseWholeNumber(form.amount);
  const target = buildTarget(form, tokenDecimals);
  return amount && form.currency && target ? { currency: form.currency, amount, target } : null;
}
