import type { AirdropPreview, AirdropRecord, AirdropRequest } from '@editor/platform/economyRecords';
import { PlatformApiError } from '@editor/platform/PlatformApiClient';
import { t } from '@foundation/i18n';
import type { CreatorEconomy } from '../CreatorEconomy';

/** What the creator has looked at, and gives by confirming it. */
export interface PreviewedAirdrop {
  request: AirdropRequest;
  answer: AirdropPreview;
  /** The same for each attempt: whatever got lost, players get it once. */
  idempotencyKey: string;
}

const makeIdempotencyKey = () =>
  `airdrop-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 12)}`;

export async function previewAirdrop(
  { api, gameId, call }: CreatorEconomy,
  request: AirdropRequest,
): Promise<PreviewedAirdrop> {
  const answer = await call((token) => api.previewAirdrop(token, gameId, request));
  return { request, answer, idempotencyKey: makeIdempotencyKey() };
}

/**
 * - given: players have it, and it may not be sent again
 * - refused: nobody got it, and another one can be looked at
 * - unsure: players may have it without an answer saying so. The next attempt must be the same one
 */
export type AirdropOutcome =
  { kind: 'given'; record: AirdropRecord } | { kind: 'refused' | 'unsure'; problem: string };

const mayHaveArrived = (error: unknown): boolean =>
  !(error instanceof PlatformApiError) || [0, 429].includes(error.status) || error.status >= 500;

export async function giveAirdrop(
  { api, gameId, call }: CreatorEconomy,
  { request, answer, idempotencyKey }: PreviewedAirdrop,
  note: string,
): Promise<AirdropOutcome> {
  const { recipients, total, listId } = answer;
  const confirmed = { idempotencyKey, recipients, total, listId, note: note.trim() };
  try {
    const record = await call((token) => api.sendAirdrop(token, gameId, request, confirmed));
    return { kind: 'given', record };
  } catch (error) {
    const problem = (error as Error).message || t('It could not be sent. Try again.');
    if (!mayHaveArrived(error)) return { kind: 'refused', problem };
    const advice = t(
      '{problem} Players may have got it already. Press the button again to make sure: nobody gets it twice.',
      { problem },
    );
    return { kind: 'unsure', problem: advice };
  }
}
